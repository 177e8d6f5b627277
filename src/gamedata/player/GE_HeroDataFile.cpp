/*
 * Keeps one hero's record and works out what follows from it. Experience gives the level through a
 * table, the level gives the skill points, and the learned skills use them up. Death is no more
 * than a moment in the future that is compared with the clock. The record is saved as one line of
 * text and rebuilt from it, with skills learned again through addSkillBySkillName. A line that
 * cannot be read is kept word for word; while it is there, the hero can neither be revived nor
 * saved in any other form, and resetHero ends that state.
 */
#include "gamedata/player/GE_HeroDataFile.h"

#include <algorithm>
#include <array>
#include <ctime>
#include <fmt/chrono.h>
#include <iomanip>
#include <optional>
#include <sstream>

#include "engine/log/Log.h"
#include "engine/resources/Xml.h"
#include "engine/time/Time.h"
#include "framework/storage/RVLocalStorage.h"
#include "gamedata/kinds/EnumNames.h"
#include "gamedata/kinds/Skills.h"
#include "gamedata/kinds/WholeNumbers.h"
#include "gamedata/player/AchievementManager.h"
#include "gamedata/player/Armoury.h"

namespace {

// Experience at which each level ends, from level 1 on; entry 0 is where level 1 begins. Two entries are one short of
// the round number, and players' levels were earned with them.
constexpr auto xpLookupTable = [] {
    // Entry n is n * 1000 * (1 + n / 10): 1100 for level 1, 2400 for level 2, 20000 for level 10.
    // The float arithmetic and the cut to whole numbers are part of the result; exact arithmetic
    // would move the entries that are one short.
    std::array<int, 99> table{};
    for (int level = 0; level < 99; ++level) {
        const float linear = static_cast<float>(level) * 1000.0f;
        const float growth = static_cast<float>(level) * 0.1f + 1.0f;
        table[static_cast<size_t>(level)] = static_cast<int>(linear * growth);
    }
    return table;
}();

// The table ends with entry 98, so this level has no end and must not be used as an index.
constexpr int highestLevel = 99;

GE_HeroDataFile::Moment now() { return GE_HeroDataFile::Moment(std::chrono::seconds(Time::now())); }

}  // namespace

// The saved line is split at "@", "*" and "#", and gear lines at ",", so a name with one of them
// would shift the fields behind it. "Al@x" becomes "Alx".
void GE_HeroDataFile::setHeroName(std::string_view text) {
    name = text;
    std::erase_if(name, [](char letter) { return std::string_view("@#*^,").find(letter) != std::string_view::npos; });
}

// An empty moment lies in 1970, so he is alive at once. Clearing the unreadable line gives up the
// old saved text: from here on, serialize writes the fields again.
void GE_HeroDataFile::resetHero() {
    xp = xpAtStartOfMission = 0;
    skillRanks.clear();
    equippedAbilityID_A.clear();
    equippedAbilityID_B.clear();
    equippedWpnID = equippedArmourID = -1;
    timeOfRevive = {};
    diedDuringMission = false;
    TimesDied = 1;
    unreadableLine.clear();
}

// experience

void GE_HeroDataFile::giveXP(int earned) { xp = saturatedSum(std::max(xp, 0), std::max(earned, 0)); }

// Finds the first level whose end lies above the experience: 1099 gives level 1, 1100 gives level
// 2. The search skips entry 0, so even negative experience gives level 1, and anything from the
// last entry up gives 99.
int GE_HeroDataFile::getLevelFromXp(int xp) {
    const auto end = std::upper_bound(xpLookupTable.begin() + 1, xpLookupTable.end(), xp);
    return static_cast<int>(end - xpLookupTable.begin());
}

int GE_HeroDataFile::getXpFromLevel(int level) {
    return level >= 1 && level < highestLevel ? xpLookupTable[static_cast<size_t>(level)] : -1;
}

// The share of the current level that is done: with 1750 experience at level 2, (1750 - 1100) /
// (2400 - 1100) = 0.5. The highest level has no end to measure against and gives 0.
float GE_HeroDataFile::calculateProgressToNextLevel() const {
    const int level = getHeroLevel();
    if (level == highestLevel) return 0.0f;
    const int start = xpLookupTable[static_cast<size_t>(level - 1)];
    const int end = xpLookupTable[static_cast<size_t>(level)];
    const float progress = static_cast<float>(xp - start) / static_cast<float>(end - start);
    logInfo(
        "calculateProgressToNextLevel() > progressP: {} xpRequiredForCurrentLevel: {} "
        "xpRequiredForNextLevel: {} xp: {}",
        progress, start, end, xp);
    return progress;
}

// skills

GE_HeroSkill* GE_HeroDataFile::findSkill(std::string_view skillName) const {
    for (const auto& skill : skillRanks)
        if (skill->skillName == skillName) return skill.get();
    return nullptr;
}

// The given rank counts only for a skill that is new to him; a known one goes up by one whatever
// the rank says. An unknown name adds nothing and still returns 1.
int GE_HeroDataFile::addSkillBySkillName(std::string_view skillName, int rank) {
    GE_HeroSkill* skill = findSkill(skillName);
    if (skill) {
        ++skill->skillRank;
        if (skill->skillRank >= skill->getMaxRank()) AchievementManager::AchievementMaxOutSkill();
    } else {
        auto learned = Skills::getPassiveSkillByName(skillName, false);
        if (!learned) learned = Skills::getActiveAbilityByName(skillName, false);
        if (!learned) {
            logError("couldn't find skill or ability named: {}", skillName);
            return 1;
        }
        learned->skillRank = std::max(rank, 1);
        skill = skillRanks.emplace_back(std::move(learned)).get();
    }
    // A newly learned active ability goes straight into a free place, if there is one.
    if (Skills::isActiveAbility(skillName)) equipAbility(skillName);
    // Caps both ways in: a raise beyond the maximum and a saved rank that is too high.
    skill->skillRank = std::min(skill->skillRank, skill->getMaxRank());
    return skill->skillRank;
}

// Fills the first place, then the second. With both taken, nothing changes, and an ability is
// never in both.
void GE_HeroDataFile::equipAbility(std::string_view skillName) {
    if (equippedAbilityID_A == skillName || equippedAbilityID_B == skillName) return;
    if (equippedAbilityID_A.empty())
        equippedAbilityID_A = skillName;
    else if (equippedAbilityID_B.empty())
        equippedAbilityID_B = skillName;
}

// The result points into skillRanks, so it is valid only until the skill is removed there, as
// resetHero does.
GE_BaseActiveAbility* GE_HeroDataFile::equippedAbility(const std::string& skillName) const {
    if (skillName.empty()) return nullptr;
    GE_HeroSkill* skill = findSkill(skillName);
    if (!skill) {
        logError("equipped ability has a set value: {} but it's not in the hero's skills dictionary", skillName);
        return nullptr;
    }
    if (!skill->getIsActive())
        logError("equipped ability exists in dictionary but couldn't cast as GE_BaseActiveAbility");
    return skill->asActiveAbility();
}

// Level 5 gives 3 * 5 - 2 = 13 points; a skill of cost 2 at rank 3 takes 6 and leaves 7. If the
// skills cost more than the level gives, the answer is 0, not a debt.
int GE_HeroDataFile::getNumUnspentSkillPointsByLevel(int level) const {
    int unspent = getTotalSkillPointsByLevel(level);
    for (const auto& skill : skillRanks) unspent -= skill->getSkillCost() * skill->skillRank;
    return std::max(unspent, 0);
}

// One gem for every nine points spent, rounded down: 19 points spent at level 7 cost 2 gems, fewer
// than nine cost nothing, and from 90 on the price stays at 10.
int GE_HeroDataFile::getSkillResetCost() const {
    constexpr int firstLevel = 7, pointsPerGem = 9, highestCost = 10;
    const int level = getHeroLevel();
    if (level < firstLevel) return 0;
    return std::min((getTotalSkillPointsByLevel(level) - getNumUnspentSkillPoints()) / pointsPerGem, highestCost);
}

// gear and looks

std::string GE_HeroDataFile::getWeaponPrefabName() const {
    if (const GE_HeroWeapon* weapon = Armoury::getWeaponByID(equippedWpnID)) return weapon->prefabName;
    logError("hero has no equipped weapon > equippedWpnID: {}", equippedWpnID);
    return "not found";
}

std::string GE_HeroDataFile::getArmourPrefabName() const {
    // Only -1 means the default armour. Any other number has to be found in the armoury.
    if (equippedArmourID == -1 && heroClassOf(heroClass)) return std::string(getDefaultArmourPrefabName());
    if (const GE_HeroArmour* armour = Armoury::getArmourByID(equippedArmourID)) return armour->prefabName;
    logWarning("hero has no equipped armour > equippedArmourID: {}", equippedArmourID);
    return "not found";
}

std::string_view GE_HeroDataFile::getDefaultArmourPrefabName() const {
    const HeroClass* own = heroClassOf(heroClass);
    return own ? own->name : "not found";
}

std::string_view GE_HeroDataFile::getPortraitSprite() const {
    if (const HeroClass* own = heroClassOf(heroClass)) return own->portrait;
    logError("getPortraitSprite() > invalid class");
    return "gHeroPortraitLight";
}

bool GE_HeroDataFile::checkWeaponClassCompatible(ENUM_weaponClass weapon) const {
    const HeroClass* own = heroClassOf(heroClass);
    return own && own->weapon == weapon;
}

int GE_HeroDataFile::getHeroHealth() const {
    // The difficulty's number is the index, so a further difficulty needs a further entry here.
    constexpr float factors[] = {1.5f, 1.25f, 1.0f};  // by difficulty
    const HeroClass* own = heroClassOf(heroClass);
    if (!own) return 0;
    return static_cast<int>(static_cast<float>(own->health) *
                            factors[static_cast<int>(RVLocalStorage::getDifficulty())]);
}

// death and revival

bool GE_HeroDataFile::IsDead() const { return timeOfRevive > now(); }
std::chrono::seconds GE_HeroDataFile::TimeTillRevived() const { return timeOfRevive - now(); }

void GE_HeroDataFile::KillHero(bool duringMission) {
    ++TimesDied;
    // No timer brings him back: IsDead turns false by itself once the clock reaches this moment.
    timeOfRevive = now() + GetReviveDelay();
    diedDuringMission = duringMission;
}

int GE_HeroDataFile::GetReviveCost() const {
    return IsDead() && unreadableLine.empty() ? 1 : 0;  // nobody pays for a hero who stays dead
}

void GE_HeroDataFile::ReviveHero() {
    if (!unreadableLine.empty()) return;
    // IsDead asks for a moment later than now, so the present one already counts as alive.
    timeOfRevive = now();
    diedDuringMission = false;
}

// If the clock ran a day ahead when he died and was then put right, 24 hours and 45 minutes would
// remain; this cuts them to 45 minutes. Unreadable heroes are left out because their endless death
// is intended.
bool GE_HeroDataFile::limitDeath() {
    if (!unreadableLine.empty() || TimeTillRevived() <= GetReviveDelay()) return false;
    logWarning("the clock was ahead when {} died: he comes back after the usual time", name);
    timeOfRevive = now() + GetReviveDelay();
    return true;
}

// A saved hero is twelve fields joined by "@": number, name, class, a field that is no longer used, the moment of his
// revival, experience, weapon, armour, the two equipped abilities, all skills as "name#rank" joined by "*", and his
// deaths.

namespace {

// Written only to hold the fourth place, since the fields are read by position; readFields ignores
// it.
constexpr std::string_view unusedField = "___UNUSED_DATA___";

// Universal time, whatever the device's clock and language: "2024-03-07T09:05:12Z".
std::string toText(GE_HeroDataFile::Moment moment) {
    return fmt::format("{:%Y-%m-%dT%H:%M:%SZ}",
                       fmt::gmtime(static_cast<std::time_t>(moment.time_since_epoch().count())));
}

GE_HeroDataFile::Moment toMoment(const std::string& text) {  // long past if it is none
    std::tm parts{};
    std::istringstream stream(text);
    // timegm below takes the parts as universal time, as toText wrote them; mktime would shift the
    // moment by the device's time zone.
    stream >> std::get_time(&parts, "%Y-%m-%dT%H:%M:%SZ");
    if (!stream) return {};
    return GE_HeroDataFile::Moment(std::chrono::seconds(timegm(&parts)));
}

}  // namespace

std::string GE_HeroDataFile::serialize() const {
    if (!unreadableLine.empty()) return unreadableLine;
    std::vector<std::string> skills;
    for (const auto& skill : skillRanks) skills.push_back(fmt::format("{}#{}", skill->skillName, skill->skillRank));
    return fmt::format("{}@{}@{}@{}@{}@{}@{}@{}@{}@{}@{}@{}", teamIndex, name, nameOf(heroClass), unusedField,
                       toText(timeOfRevive), xp, equippedWpnID, equippedArmourID, equippedAbilityID_A,
                       equippedAbilityID_B, joinTexts(skills, '*'), TimesDied);
}

void GE_HeroDataFile::deserializeData(std::string_view line) {
    if (line.empty()) {
        logInfo("deserializeData() > no hero data exists");
        return;
    }
    // On failure readFields has changed nothing but the class.
    if (readFields(splitText(line, '@'))) return;
    logWarning("a saved hero cannot be read and is kept as he is: {}", line);
    name = "currupt hero";
    // Later than any clock, so he stays dead.
    timeOfRevive = Moment::max();
    unreadableLine = line;
}

bool GE_HeroDataFile::readFields(const std::vector<std::string>& fields) {
    heroClass = valueWritten<ENUM_HeroClass>(fields.size() > 2 ? fields[2] : "").value_or(ENUM_HeroClass::UNUSED);
    // Ten fields reach up to the second equipped ability. Skills and deaths come after that and
    // may be absent.
    if (heroClass == ENUM_HeroClass::UNUSED || fields.size() < 10) return false;

    // The name comes before the numbers because their warnings mention it.
    setHeroName(fields[1]);
    // An unreadable number costs him that number, and nothing else.
    const auto number = [&](const std::string& text, std::string_view meaning, int otherwise) {
        const std::optional<int> value = parseInt(text);
        if (!value) logWarning("the {} of the saved hero {} is no number: {}", meaning, name, text);
        return value.value_or(otherwise);
    };
    teamIndex = number(fields[0], "place in the team", -1);
    timeOfRevive = toMoment(fields[4]);
    xp = number(fields[5], "experience", 0);
    equippedWpnID = number(fields[6], "weapon", -1);
    equippedArmourID = number(fields[7], "armour", -1);
    // Set before the skills are learned, so that these two keep their places; a place that is
    // empty here goes to the next active ability learned below.
    equippedAbilityID_A = fields[8];
    equippedAbilityID_B = fields[9];
    if (fields.size() > 11) TimesDied = std::max(number(fields[11], "count of deaths", 1), 1);
    if (fields.size() > 10) {
        // The record must not have skills yet: one that he already knows would go up by one
        // instead of taking the saved rank. An entry without "#" and a rank is skipped.
        for (const std::string& skill : splitText(fields[10], '*')) {
            const std::vector<std::string> parts = splitText(skill, '#');
            if (parts.size() >= 2) addSkillBySkillName(parts[0], number(parts[1], parts[0], 1));
        }
    }
    return true;
}
