// The machine's sound device, with a fixed number of voices. Without one, every call is fine and does nothing.
#pragma once

#include <cstdint>
#include <filesystem>

#include "engine/audio/AudioClip.h"

class Speakers {
public:
    struct Tone {
        float volume = 1.0f;
        float pitch = 1.0f;
        float pan = 0.0f;
        bool looping = false;

        bool operator==(const Tone&) const = default;
    };
    static constexpr float lowestPitch = 0.01f;  // they can't play backwards

    using Voice = uint32_t;  // 0: none; the number of a voice that has ended never comes back

    static bool open();                                     // false without a sound device
    static bool record(const std::filesystem::path& file);  // plays into a file instead, as long as the frames say
    static void close();
    static void step(float seconds);  // reads on, and frees the voices that have ended

    // The least important voice that is busy falls silent when there is no other; none if all matter more.
    static Voice start(AudioClip& clip, double fromSeconds, const Tone& tone, int priority);
    static bool adjust(Voice voice, const Tone& tone);  // false once it has ended
    static void stop(Voice voice);

    static void hold(AudioClip& clip);     // copies its samples to the device
    static void release(AudioClip& clip);  // voices that play it fall silent
};
