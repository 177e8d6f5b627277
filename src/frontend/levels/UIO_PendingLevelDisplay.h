// What is known about the next mission, typed out line by line before its world, while the mission gets ready.
#pragma once

#include "framework/screens/RVSpriteString.h"
#include "gamedata/kinds/GroundKinds.h"

class UIO_PendingLevelDisplay : public RVBaseObject {
public:
    void initDisplay();  // for the driver's current level
    void onStep() override;

private:
    void createWorld(GROUND_TEXTURE world);
    void CreateString(std::string_view text, bool trailingLineSpace = false);

    Ref<RVBaseObject> _planet;
    float _ystack = 0.0f;      // the next line's distance from the screen's upper edge
    float _delayStack = 0.0f;  // seconds until it begins
};
