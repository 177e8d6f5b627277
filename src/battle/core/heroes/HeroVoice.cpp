// What heroes say, and when. Only one of them speaks at a time.
#include <array>
#include <string_view>

#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/core/heroes/GE_RepairGun.h"
#include "battle/effects/MapMarkers.h"
#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/tools/RVTime.h"
#include "framework/tools/RVTools.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

constexpr std::array painMarks = {0.75f, 0.5f, 0.25f};  // shares of his health

}  // namespace

void GE_BaseHero::initVoiceArrays(std::string_view className) {
    static constexpr std::array<std::string_view, 11> occasions = {"afterKilling", "awaitOrder", "death",  "defeat",
                                                                   "fallenAlly",   "greeting",   "hurt",   "idle",
                                                                   "receiveOrder", "taunt",      "victory"};
    const auto& allVoices = BruntkeepAssets::instance()->heroChatter;
    const auto recordings = allVoices.find(className);
    if (recordings == allVoices.end()) return;
    for (const std::string_view occasion : occasions) {
        const auto found = recordings->second.find(occasion);
        if (found == recordings->second.end()) {
            logError("{} has no chatter for type: {}", className, occasion);
            continue;
        }
        std::vector<RVSoundObj*>& lines = voice[std::string(occasion)];
        for (const std::string& name : found->second)
            if (RVSoundObj* sound = RVSoundManager::instance()->getSoundObjByName(name)) lines.push_back(sound);
    }
}

RVSoundObj* GE_BaseHero::triggerChatter(RVSoundObj& sound) {
    if (currentChatter) currentChatter->stop();  // whoever it is
    currentChatter = sound.aSource;
    currentSpeaker = this;
    RVSoundManager::instance()->playSoundObj(sound, false, _chatterVolume);
    return &sound;
}

bool GE_BaseHero::channelIsFree() { return !currentChatter || !currentChatter->isPlaying(); }

RVSoundObj* GE_BaseHero::speak(std::string_view occasion) {
    const Random::ForLooks numbers;
    const auto lines = voice.find(occasion);
    if (lines == voice.end() || lines->second.empty()) return nullptr;
    return triggerChatter(*RVTools::getRandomElementFromList(lines->second));
}

RVSoundObj* GE_BaseHero::triggerGreetingSound(int index) {
    if (!channelIsFree()) return nullptr;
    sinceAffirmation = 0.0f;
    if (index < 0) return speak("greeting");
    const auto lines = voice.find("greeting");
    if (lines != voice.end() && index < static_cast<int>(lines->second.size()))
        triggerChatter(*lines->second[static_cast<size_t>(index)]);
    else
        logWarning("triggerGreetingSound() > specified an override index that couldn't be used ({}), class:{}", index,
                   object().name());
    return nullptr;
}

void GE_BaseHero::triggerAffirmativeOrderSound() {
    if (sinceAffirmation <= 1.0f || !channelIsFree()) return;
    sinceAffirmation = 0.0f;
    speak("receiveOrder");
}

RVSoundObj* GE_BaseHero::triggerAwatingOrderSound() { return channelIsFree() ? speak("awaitOrder") : nullptr; }
RVSoundObj* GE_BaseHero::triggerTauntSound() { return channelIsFree() ? speak("taunt") : nullptr; }
RVSoundObj* GE_BaseHero::triggerIdleSound() { return channelIsFree() ? speak("idle") : nullptr; }
void GE_BaseHero::triggerHurtSound() {
    if (channelIsFree() || currentSpeaker == this) speak("hurt");  // his own words may get stuck, not a colleague's
}
void GE_BaseHero::triggerDeathSound() { speak("death"); }
void GE_BaseHero::triggerDefeatSound() { speak("defeat"); }
RVSoundObj* GE_BaseHero::triggerVictorySound() { return speak("victory"); }
void GE_BaseHero::triggerUsePowerSound(const GE_BaseActiveAbility&) { speak("usePower"); }

void GE_BaseHero::triggerAfterKillingSound() {
    const Random::ForLooks numbers;
    if (sinceKillLine <= 0.0f) return;
    sinceKillLine = -Random::between(10.0f, 45.0f);
    if (channelIsFree() || currentSpeaker == this) speak("afterKilling");
}

void GE_BaseHero::triggerSpecialCaseChatter(std::string_view soundName) {
    if (RVSoundObj* sound = RVSoundManager::instance()->getSoundObjByName(soundName)) triggerChatter(*sound);
}

// A great loss always hurts; else each quarter of his health that he loses, once until he has it back.
void GE_BaseHero::speakOfPain(float lost) {
    if (lost > 0.1f) {
        triggerHurtSound();
        return;
    }
    for (size_t mark = 0; mark < painMarks.size(); ++mark) {
        if (getHealthP() >= painMarks[mark] || complainedAt[mark]) continue;
        complainedAt[mark] = true;
        triggerHurtSound();
        return;
    }
}

void GE_BaseHero::stepVoice() {
    const Random::ForLooks numbers;
    for (size_t mark = 0; mark < painMarks.size(); ++mark)
        if (getHealthP() > painMarks[mark]) complainedAt[mark] = false;
    sinceAffirmation += RVTime::deltaTime;

    if (isInUI && _inspectedHero != this) return;
    sinceKillLine += RVTime::deltaTime;
    sinceTaunt += RVTime::deltaTime;
    if (_aggressionTarget) return;
    sinceEnemy += RVTime::deltaTime;
    if (sinceEnemy <= 60.0f) return;
    triggerIdleSound();
    sinceEnemy = -Random::between(10.0f, 45.0f);
}
