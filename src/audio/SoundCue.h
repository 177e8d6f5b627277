// A sound that chooses what is heard among several: one by chance, one after the other, or all of them.
#pragma once

#include <limits>
#include <list>
#include <vector>

#include "audio/ISound.h"

enum class PlaybackType { Random, Sequential, SequentialRepeatLast, PlayAll };
enum class PlaybackMode { Step, Continuous };  // PlayAll only: each element comes again when it has ended

struct SoundCueElement {
    ISound* sound = nullptr;
    int weighting = 1;          // its share of random picks
    float chanceToPlay = 1.0f;  // once it is picked
    bool ignoreParentProperties = false;
    RangedFloat delay;  // seconds

    void fields(Fields& f);
};

class SoundCue : public ISound {
public:
    using ISound::ISound;

    SoundProperties soundProperties;
    PlaybackType playbackType = PlaybackType::Random;
    PlaybackMode playbackMode = PlaybackMode::Step;
    int randomHistoryLength = 0;      // so many picks are not repeated
    float sequenceResetDelay = 0.0f;  // a sequence begins anew after so many seconds of silence; 0: never
    std::vector<SoundCueElement> elements;

    std::shared_ptr<SoundPlaybackContext> Play(IAudioSourceProvider* provider, Vec3 position) override;
    void PlayInternal(const Request& request, std::shared_ptr<SoundPlaybackContext>& play) override;
    void ResetState() { lastPlayTime = never; }
    void Load() override;
    void Unload() override;
    bool IsLoopOrContinuous() const override;
    bool PlaysIn3DSpace() const override { return soundProperties.spatialBlend > 0.0f; }

    void fields(Fields& f);

private:
    using Context = std::shared_ptr<SoundPlaybackContext>;
    static constexpr double never = std::numeric_limits<double>::lowest();

    bool makeRoom();  // false: it plays too often already
    void playRandom(const Request& request, Context& play);
    void playNext(const Request& request, Context& play);
    void playElement(size_t index, const Request& request, Context& play);
    static Routine retrigger(SoundCueElement element, Request request, Context play);

    double lastPlayTime = never;  // real seconds
    int lastPlayedIndex = -1;
    std::vector<size_t> recentPicks;  // the oldest first
    std::list<Context> playing;       // the oldest first; kept only for a throttle
};
