/*
 * Combines the properties of cues inside cues and reads them from their fields. A cue starts from
 * its own handedDown() copy, then InheritProperties() works in what came from outside, so volume
 * and pitch are multiplied once more at each level.
 */
#include "audio/SoundProperties.h"

#include <array>

#include "audio/Within.h"
#include "engine/audio/Speakers.h"

namespace {

// Lower bound goes with lower and upper with upper: 0.5 to 1 times 0.4 to 0.8 gives 0.2 to 0.8.
RangedFloat operator*(const RangedFloat& one, const RangedFloat& other) {
    return {one.m_min * other.m_min, one.m_max * other.m_max};
}

}  // namespace

auto enumNames(ThrottleType) { return std::array<std::string_view, 2>{"KillOldest", "DoNotPlay"}; }

SoundProperties SoundProperties::handedDown() const {
    // A fresh object supplies the defaults, so they follow the header when it changes.
    const SoundProperties fresh;
    SoundProperties copy = *this;
    copy.minRepeatTime = fresh.minRepeatTime;
    copy.fadeInTime = fresh.fadeInTime;
    copy.fadeOutTime = fresh.fadeOutTime;
    copy.throttle = fresh.throttle;
    copy.throttleType = fresh.throttleType;
    return copy;
}

void SoundProperties::InheritProperties(const SoundProperties& parent) {
    // What is not touched here, such as spatialBlend or the distances, stays that of the inner
    // cue.
    volume = volume * parent.volume;
    pitch = pitch * parent.pitch;
    mixerGroup = parent.mixerGroup;
}

void SoundProperties::fields(Fields& f) {
    readWithin(f, "volume", volume, 0.0f, 1.0f);
    readWithin(f, "pitch", pitch, Speakers::lowestPitch, 3.0f);
    readWithin(f, "priority", priority, 0.0f, 256.0f);
    readWithin(f, "spatialBlend", spatialBlend, 0.0f, 1.0f);
    readWithin(f, "stereoPan", stereoPan, -1.0f, 1.0f);
    f("mixerGroup", mixerGroup);
    readWithin(f, "minRepeatTime", minRepeatTime, 0.0f, 60.0f);
    readWithin(f, "fadeInTime", fadeInTime, 0.0f, 60.0f);
    readWithin(f, "fadeOutTime", fadeOutTime, 0.0f, 60.0f);
    readWithin(f, "throttle", throttle, 0.0f, 100.0f);
    f("throttleType", throttleType);
    readWithin(f, "dopplerLevel", dopplerLevel, 0.0f, 5.0f);
    readWithin(f, "spread", spread, 0.0f, 360.0f);
    f("volumeRolloff", volumeRolloff);
    f("minDistance", minDistance);
    f("maxDistance", maxDistance);
}
