// What a hero says, and when. All heroes share one channel: only one of them speaks at a time.
#pragma once

#include <array>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Ref.h"

class AudioSource;
class GE_BaseHero;
struct RVSoundObj;

class HeroVoice {
public:
    explicit HeroVoice(const GE_BaseHero& hero) : hero(hero) {}
    void initVoiceArrays(std::string_view className);  // the recordings of his class
    void init();
    void step();

    // none where he has nothing to say, or somebody else speaks
    RVSoundObj* triggerGreetingSound(int index = -1);  // -1: any
    RVSoundObj* triggerAwatingOrderSound();
    RVSoundObj* triggerTauntSound();
    RVSoundObj* triggerIdleSound();
    void triggerAffirmativeOrderSound();
    void triggerAfterKillingSound();
    void triggerHurtSound();

    // whoever speaks
    RVSoundObj* triggerChatter(RVSoundObj& sound);
    RVSoundObj* triggerVictorySound();
    void triggerDefeatSound();
    void triggerDeathSound();
    void triggerSpecialCaseChatter(std::string_view soundName);

    // what happens to him
    void noteAttack();          // he shoots: now and then he taunts
    void noteLoss(float lost);  // of his health, as a share

    inline static float _chatterVolume = 1.0f;

private:
    RVSoundObj* speak(std::string_view occasion);  // any recording for it
    bool mayInterrupt() const;                     // his own words may get stuck, not a colleague's
    static bool channelIsFree();

    inline static Ref<AudioSource> currentChatter;  // of all heroes
    inline static Ref<const GE_BaseHero> currentSpeaker;

    const GE_BaseHero& hero;
    std::map<std::string, std::vector<RVSoundObj*>, std::less<>> recordings;                    // by occasion
    float sinceAffirmation = 0.0f, sinceKillLine = 0.0f, sinceEnemy = 0.0f, sinceTaunt = 0.0f;  // seconds
    std::array<bool, 3> complainedAt{};  // at three, two and one quarters of his health
};
