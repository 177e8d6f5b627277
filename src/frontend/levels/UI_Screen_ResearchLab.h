// Where the company's scientists will work one day. It is empty, and no menu leads there.
#pragma once

#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"

class UI_Screen_ResearchLab : public UI_Screen_BaseBruntkeepMenuScreen {
public:
    void proceed() {}  // there is nothing to go on with
};
