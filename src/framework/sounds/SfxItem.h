// A sound by name, with the volume at which it is played.
#pragma once

#include <algorithm>
#include <string>

#include "engine/scene/Fields.h"

struct SfxItem {
    std::string name;
    float volume = 1.0f;

    SfxItem() = default;
    SfxItem(std::string name, float volume) : name(std::move(name)), volume(std::clamp(volume, 0.0f, 1.0f)) {}

    void fields(Fields& f) {
        f("name", name);
        f("volume", volume);
        volume = std::clamp(volume, 0.0f, 1.0f);
    }
};
