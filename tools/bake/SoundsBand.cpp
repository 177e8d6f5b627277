// Plays a tune: every instrument on a channel of its own, then all of them together in one room.
#include <algorithm>
#include <cmath>
#include <utility>

#include "SoundsTune.h"

namespace bake {
namespace {

// Times in a tune, which may swing.
class Clock {
public:
    explicit Clock(const Tune& tune) : secondsPerBeat(60.0 / tune.beatsPerMinute), swing(tune.swing) {}

    double seconds(double beat) const {
        const double whole = std::floor(beat), part = beat - whole, middle = 0.5 + swing / 2;
        return secondsPerBeat * (whole + (part < 0.5 ? part * 2 * middle : middle + (part - 0.5) * 2 * (1 - middle)));
    }
    size_t sample(double beat) const { return static_cast<size_t>(std::llround(seconds(beat) * samplesPerSecond)); }

private:
    double secondsPerBeat, swing;
};

Signal playNote(const Instrument& instrument, float frequency, float seconds, int side) {
    Signal note = play(instrument.patch, frequency, seconds, side);
    for (const Effect& effect : instrument.effects) apply(effect, note, side);
    return note;
}

Signal playPart(const Instrument& instrument, const std::vector<Note>& notes, const Clock& clock, int side) {
    std::map<std::pair<float, int>, Signal> known;  // a tune repeats itself
    Signal channel;
    channel.reserve(clock.sample(notes.back().beat) + 10 * samplesPerSecond);
    for (const Note& note : notes) {
        const auto milliseconds =
            static_cast<int>(1000 * (clock.seconds(note.beat + note.beats) - clock.seconds(note.beat)));
        Signal& sound = known[{note.frequency, milliseconds}];
        if (sound.empty())
            sound = playNote(instrument, note.frequency, static_cast<float>(milliseconds) / 1000.0f, side);
        mix(channel, sound, clock.sample(note.beat), note.level);
    }
    return channel;
}

// Brings an instrument to its level, whatever its waves and effects add up to: measured by one note played alone.
float gainOf(const Instrument& instrument) {
    constexpr float middle = 220.0f, noteSeconds = 0.4f, moment = 0.15f;
    const Signal note = playNote(instrument, instrument.pitch > 0.0f ? instrument.pitch : middle, noteSeconds, 0);
    return decibels(instrument.level - loudness({&note}, moment));
}

}  // namespace

std::vector<Signal> perform(const Tune& tune) {
    const Clock clock(tune);
    const size_t length = clock.sample(tune.beats);
    std::vector<Signal> sides(2);
    for (int side = 0; side < 2; ++side) {
        Signal& all = sides[static_cast<size_t>(side)];
        Signal room(length);
        for (const auto& [name, notes] : tune.parts) {
            if (notes.empty()) continue;  // nothing but rests
            const Instrument& instrument = tune.band.at(name);
            const Signal channel = playPart(instrument, notes, clock, side);
            const float gain = gainOf(instrument);
            mix(all, channel, 0, gain * std::sqrt(1.0f + (side == 0 ? -instrument.pan : instrument.pan)));
            mix(room, channel, 0, gain * instrument.room);
        }
        mix(all, room, 0, -1.0f);  // the reverb gives the sound itself back as well
        apply(Reverb{.seconds = tune.roomSeconds, .mix = 1.0f}, room, side);
        mix(all, room, 0);

        if (tune.isLoop) {
            const Signal after(all.begin() + static_cast<std::ptrdiff_t>(length), all.end());
            all.resize(length);
            mix(all, after, 0);
        }
    }
    constexpr float phrase = 3.0f;    // seconds: a loud bar counts, a single beat doesn't
    constexpr float ceiling = 0.65f;  // compressed, a tune comes back with higher peaks
    master({&sides[0], &sides[1]}, {.loudness = tune.loudness, .window = phrase, .ceiling = ceiling});
    if (!tune.isLoop) {
        for (Signal& side : sides) trim(side);
        const size_t longest = std::max(sides[0].size(), sides[1].size());
        for (Signal& side : sides) side.resize(longest);
    }
    return sides;
}

}  // namespace bake
