// Plays clips for its object: one that can be looped, paused and wound, and any number of one-shots on top of it.
//
// What plays, and for how long, follows the engine's real time and the length of the clip. So it is the same with and
// without a sound device, however fast the machine is. Sound goes on while the game is paused.
#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string_view>
#include <vector>

#include "engine/audio/Audio.h"
#include "engine/audio/AudioClip.h"
#include "engine/math/Math.h"
#include "engine/scene/Component.h"

enum class Rolloff { Logarithmic, Linear };
constexpr std::array<std::string_view, 2> enumNames(Rolloff) { return {"Logarithmic", "Linear"}; }

// Sources that are turned up and down together.
struct AudioGroup {
    float volume = 1.0f;
};

class AudioSource : public Component {
public:
    // how it sounds; what plays follows every change
    float volume = 1.0f;
    float pitch = 1.0f;  // 2 is twice as fast and an octave higher
    float pan = 0.0f;    // -1 left, 1 right; clips in stereo stay as they are
    bool muted = false;
    bool looping = false;
    int priority = 128;  // when too much plays at once, high numbers fall silent first
    std::shared_ptr<const AudioGroup> group;

    // how it sounds from afar
    float spatialBlend = 0.0f;   // 0: the same everywhere; 1: from where its object is
    float minDistance = 1.0f;    // full volume up to here
    float maxDistance = 500.0f;  // nothing from here on
    Rolloff rolloff = Rolloff::Logarithmic;
    float dopplerLevel = 1.0f;
    float spread = 0.0f;  // degrees; at 180 it comes from all sides

    // the clip
    void setClip(std::shared_ptr<AudioClip> clip);  // another one than before stops what plays
    const std::shared_ptr<AudioClip>& clip() const { return held.clip; }

    void play(float delaySeconds = 0.0f);  // from the start, or from where it was wound to since it stopped
    void stop();                           // one-shots, too
    void pause();
    void resume();
    bool isPlaying() const;  // also while it waits for its delay, or a one-shot sounds; not while paused
    bool isPaused() const { return state == State::Paused; }
    double position() const { return held.position; }  // seconds from the start of the clip
    void setPosition(double seconds);

    // Once more, over whatever plays, as loud as told here.
    void playOneShot(float loudness = 1.0f) { playOneShot(held.clip, loudness); }
    void playOneShot(std::shared_ptr<AudioClip> clip, float loudness = 1.0f);

    // Called once, when it plays no more: at the end of this frame if it doesn't now. A new call replaces the old one;
    // none comes after the owner's death.
    void whenDone(Component& owner, std::function<void()> call);

    ~AudioSource() override;
    void onDisable() override { stop(); }
    void fields(Fields& f) override;

private:
    friend void Audio::step();

    enum class State : uint8_t { Stopped, Playing, Paused };

    // A clip on its way through time.
    struct Playback {
        std::shared_ptr<AudioClip> clip;
        float loudness = 1.0f;  // of a one-shot; the held clip has the source's volume
        double position = 0.0;
        double delay = 0.0;
        bool isNew = true;  // time counts from the frame after this one
        bool needsVoice = true;
        uint32_t voice = 0;  // of the speakers; none while nobody hears it
    };

    struct DoneCall {
        Ref<Component> owner;
        std::function<void()> call;
    };

    // What distance and direction do to a sound.
    struct Way {
        float volume = 1.0f, pan = 0.0f, pitch = 1.0f;
    };

    void beBusy();
    void step(float seconds, std::vector<DoneCall>& calls);
    bool advance(Playback& playback, double seconds, bool loops) const;  // false once it is over
    Way wayToListener(float seconds);
    void sound(Playback& playback, float loudness, bool loops, const Way& way) const;
    static void silence(Playback& playback);

    Playback held;
    std::vector<Playback> oneShots;
    DoneCall done;
    float lastDistance = -1.0f;  // to the listener; below 0: not known
    State state = State::Stopped;
    bool isBusy = false;  // it plays, or owes somebody a call
};
