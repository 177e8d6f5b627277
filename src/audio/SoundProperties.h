// How a sound is played: what a cue says of itself, and hands down to what it plays.
#pragma once

#include <memory>

#include "engine/audio/AudioSource.h"
#include "engine/scene/RangedFloat.h"

enum class ThrottleType { KillOldest, DoNotPlay };

struct SoundProperties {
    // for every source it plays on; each draws its own from a range
    RangedFloat volume{1.0f, 1.0f};
    RangedFloat pitch{1.0f, 1.0f};
    int priority = 128;         // when too much plays at once, high numbers fall silent first
    float spatialBlend = 0.0f;  // 0: the same everywhere; 1: from its place in the world
    float stereoPan = 0.0f;
    std::shared_ptr<const AudioGroup> mixerGroup;
    float dopplerLevel = 1.0f;
    float spread = 0.0f;  // degrees
    Rolloff volumeRolloff = Rolloff::Logarithmic;
    float minDistance = 1.0f;
    float maxDistance = 500.0f;

    // for the plays of the cue itself
    float minRepeatTime = 0.1f;  // real seconds
    float fadeInTime = 0.0f;
    float fadeOutTime = 0.0f;
    int throttle = 0;  // so many plays at once; 0: any number
    ThrottleType throttleType = ThrottleType::DoNotPlay;

    SoundProperties handedDown() const;  // all but what concerns the cue itself
    void InheritProperties(const SoundProperties& parent);
    void fields(Fields& f);
};

// A field that names a group of sources.
Expected readField(const FieldText& given, std::shared_ptr<const AudioGroup>& value);
