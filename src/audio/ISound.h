// What can be played: a recording, or a cue that chooses among others. Sounds come from data/cues.xml, and everybody
// shares them: how often a cue may repeat, and what comes next in it, is the same for all who play it.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "audio/SoundPlaybackContext.h"

class ISound {
public:
    explicit ISound(std::string name) : ownName(std::move(name)) {}
    virtual ~ISound() = default;
    ISound(const ISound&) = delete;
    ISound& operator=(const ISound&) = delete;

    // Of data/cues.xml, or a recording by its path. None if there is no such: callers have their own message for
    // that.
    static ISound* named(std::string_view name);

    const std::string& name() const { return ownName; }

    // None if nothing came of it: it was played a moment ago, too often at once, or all sources are busy.
    virtual std::shared_ptr<SoundPlaybackContext> Play(IAudioSourceProvider* provider, Vec3 position) = 0;

    virtual void Load() = 0;  // the recordings below it, into memory or out of it
    virtual void Unload() = 0;
    virtual bool IsLoopOrContinuous() const = 0;
    virtual bool PlaysIn3DSpace() const = 0;

    // One play on its way from a cue to what it plays.
    struct Request {
        Ref<IAudioSourceProvider> provider;
        Vec3 position;
        std::optional<SoundProperties> properties = {};  // of the cue above; none: those of the source stay
        float delaySeconds = 0.0f;
    };
    // Joins the play that it is given; given none, it begins one.
    virtual void PlayInternal(const Request& request, std::shared_ptr<SoundPlaybackContext>& play) = 0;

private:
    std::string ownName;
};

// A field that names a sound.
Expected readField(const FieldText& given, ISound*& value);
