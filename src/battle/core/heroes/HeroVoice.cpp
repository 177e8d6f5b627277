/*
 * Chooses a hero's spoken lines and plays them. initVoiceArrays() fills a table from occasion to
 * recordings, speak() draws one at random, and triggerChatter() puts it on the channel shared by
 * all heroes, cutting off whatever still plays there. The trigger methods differ in what they ask
 * first: a free channel, a channel free or held by this same hero, or nothing. Timers advanced by
 * step() keep taunts, kill lines and idle lines rare; a timer set below zero simply means a longer
 * wait.
 */
#include "battle/core/heroes/HeroVoice.h"

#include "battle/core/heroes/GE_BaseHero.h"
#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/tools/RVTime.h"
#include "framework/tools/RVTools.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

// Needs as many entries as complainedAt, which is indexed by the same mark, and must fall from
// high to low, as noteLoss() takes the first one that fits.
constexpr std::array painMarks = {0.75f, 0.5f, 0.25f};  // shares of his health

}  // namespace

// Appends to recordings, so a second call for the same class would list each sound twice. An
// unknown class leaves the table empty, and speak() then returns null.
void HeroVoice::initVoiceArrays(std::string_view className) {
    static constexpr std::array<std::string_view, 11> occasions = {"afterKilling", "awaitOrder", "death",  "defeat",
                                                                   "fallenAlly",   "greeting",   "hurt",   "idle",
                                                                   "receiveOrder", "taunt",      "victory"};
    const auto& allVoices = BruntkeepAssets::instance()->heroChatter;
    const auto voice = allVoices.find(className);
    if (voice == allVoices.end()) return;
    for (const std::string_view occasion : occasions) {
        const auto found = voice->second.find(occasion);
        if (found == voice->second.end()) {
            logError("{} has no chatter for type: {}", className, occasion);
            continue;
        }
        // The entry is made even if none of its sounds can be found, which is why speak() also
        // tests for an empty list.
        std::vector<RVSoundObj*>& lines = recordings[std::string(occasion)];
        for (const std::string& name : found->second)
            if (RVSoundObj* sound = RVSoundManager::instance()->getSoundObjByName(name)) lines.push_back(sound);
    }
}

void HeroVoice::init() {
    // Each timer has its own threshold: kill lines wait for 0, so the first comes after 30 to 90
    // seconds; idle lines wait for 60, which also gives 30 to 90.
    sinceKillLine = -Random::between(30.0f, 90.0f);
    sinceTaunt = Random::between(0.0f, 30.0f);
    sinceEnemy = Random::between(-30.0f, 30.0f);
}

// lines

RVSoundObj* HeroVoice::triggerChatter(RVSoundObj& sound) {
    if (currentChatter) currentChatter->stop();  // whoever it is
    currentChatter = sound.aSource;
    currentSpeaker = hero;
    RVSoundManager::instance()->playSoundObj(sound, false, _chatterVolume);
    return &sound;
}

// A source that has finished counts as free, so nobody has to clear currentChatter when a line
// ends.
bool HeroVoice::channelIsFree() { return !currentChatter || !currentChatter->isPlaying(); }
bool HeroVoice::mayInterrupt() const { return channelIsFree() || currentSpeaker == &hero; }

RVSoundObj* HeroVoice::speak(std::string_view occasion) {
    const Random::ForLooks numbers;
    const auto lines = recordings.find(occasion);
    if (lines == recordings.end() || lines->second.empty()) return nullptr;
    return triggerChatter(*RVTools::getRandomElementFromList(lines->second));
}

RVSoundObj* HeroVoice::triggerGreetingSound(int index) {
    if (!channelIsFree()) return nullptr;
    // A greeting counts as an answer too: an order given within the next second gets no spoken
    // reply.
    sinceAffirmation = 0.0f;
    if (index < 0) return speak("greeting");
    const auto lines = recordings.find("greeting");
    if (lines != recordings.end() && index < static_cast<int>(lines->second.size()))
        triggerChatter(*lines->second[static_cast<size_t>(index)]);
    else
        logWarning("triggerGreetingSound() > specified an override index that couldn't be used ({}), class:{}", index,
                   hero.object().name());
    return nullptr;
}

void HeroVoice::triggerAffirmativeOrderSound() {
    if (sinceAffirmation <= 1.0f || !channelIsFree()) return;
    sinceAffirmation = 0.0f;
    speak("receiveOrder");
}

RVSoundObj* HeroVoice::triggerAwatingOrderSound() { return channelIsFree() ? speak("awaitOrder") : nullptr; }
RVSoundObj* HeroVoice::triggerTauntSound() { return channelIsFree() ? speak("taunt") : nullptr; }
RVSoundObj* HeroVoice::triggerIdleSound() { return channelIsFree() ? speak("idle") : nullptr; }
void HeroVoice::triggerDeathSound() { speak("death"); }
void HeroVoice::triggerDefeatSound() { speak("defeat"); }
RVSoundObj* HeroVoice::triggerVictorySound() { return speak("victory"); }

void HeroVoice::triggerHurtSound() {
    if (mayInterrupt()) speak("hurt");
}

void HeroVoice::triggerAfterKillingSound() {
    const Random::ForLooks numbers;
    if (sinceKillLine <= 0.0f) return;
    // The wait starts again before the channel is asked, so a kill while a colleague talks uses up
    // this turn.
    sinceKillLine = -Random::between(10.0f, 45.0f);
    if (mayInterrupt()) speak("afterKilling");
}

void HeroVoice::triggerSpecialCaseChatter(std::string_view soundName) {
    if (RVSoundObj* sound = RVSoundManager::instance()->getSoundObjByName(soundName)) triggerChatter(*sound);
}

// occasions

void HeroVoice::noteAttack() {
    sinceEnemy = 0.0f;
    // After a taunt the timer starts between -10 and -60, so the next one is due 20 to 70 seconds
    // later, even if the channel was taken and nothing was heard.
    if (sinceTaunt <= 10.0f) return;
    triggerTauntSound();
    sinceTaunt = -Random::between(10.0f, 60.0f);
}

// A great loss always hurts; else each quarter of his health that he loses, once until he has it back.
void HeroVoice::noteLoss(float lost) {
    // This path leaves the marks alone. A single hit from 0.8 to 0.6 hurts here, and the next
    // small loss hurts again, because the mark at 0.75 is still open.
    if (lost > 0.1f) {
        triggerHurtSound();
        return;
    }
    // One mark per call: at 0.45 with no mark set, this call takes 0.75 and the next small loss
    // takes 0.5.
    for (size_t mark = 0; mark < painMarks.size(); ++mark) {
        if (hero.getHealthP() >= painMarks[mark] || complainedAt[mark]) continue;
        complainedAt[mark] = true;
        triggerHurtSound();
        return;
    }
}

void HeroVoice::step() {
    const Random::ForLooks numbers;
    for (size_t mark = 0; mark < painMarks.size(); ++mark)
        if (hero.getHealthP() > painMarks[mark]) complainedAt[mark] = false;
    sinceAffirmation += RVTime::deltaTime;

    if (hero.isInUI && GE_BaseHero::_inspectedHero != &hero) return;
    sinceKillLine += RVTime::deltaTime;
    sinceTaunt += RVTime::deltaTime;
    // A target halts the idle timer without resetting it; noteAttack() does the resetting.
    if (hero.getAggressionTarget()) return;
    sinceEnemy += RVTime::deltaTime;
    if (sinceEnemy <= 60.0f) return;
    triggerIdleSound();
    sinceEnemy = -Random::between(10.0f, 45.0f);
}
