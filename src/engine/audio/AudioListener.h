// The ears. Without any, sounds of the world are heard from its origin.
#pragma once

#include "engine/scene/Component.h"

class AudioListener : public Component {
public:
    static AudioListener* current();  // the first that woke and still is awake; none without one

    void onEnable() override;
    void onDisable() override;
};
