/*
 * Holds the team as shared hero records by number, together with three battle places that refer to
 * those numbers, and carries both to and from the save slot. Names come from pools that
 * readHeroNames() has to fill before heroes are created. A new hero stands apart until
 * addHeroToTeam() gives him a number, and neither step stores anything, so dataSave_heroTeam() has
 * to follow. Purchases take the gems first, then change the hero and save. Loading closes gaps in
 * the numbering and translates the battle places to match.
 */
#include "gamedata/player/HeroTeam.h"

#include <algorithm>
#include <iterator>

#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "engine/resources/Xml.h"
#include "framework/storage/RVLocalStorage.h"
#include "framework/tools/RVTools.h"
#include "framework/tools/TableRows.h"
#include "gamedata/kinds/EnumNames.h"
#include "gamedata/player/AchievementManager.h"
#include "gamedata/player/Progress.h"

namespace {

// any() draws from the full list and may repeat itself, while next() takes names out of remaining.
// The two don't affect each other.
struct NamePool {
    std::vector<std::string> all;
    std::vector<std::string> remaining;  // not handed out since it was last full

    std::string any() const { return all.empty() ? std::string() : RVTools::getRandomElementFromList(all); }
    std::string next() {
        if (remaining.empty()) remaining = all;
        // Still empty after refilling means that the pool itself has no names, and there is no
        // index to draw.
        if (remaining.empty()) return {};
        const auto place = remaining.begin() + RVTools::randomIndex(remaining.size());
        std::string name = std::move(*place);
        remaining.erase(place);
        return name;
    }
};

std::map<std::string, NamePool, std::less<>> namePools;  // "surname", "generic", and one for each class

std::string heroKey(int number) { return fmt::format("heroTeam_slot{}", number); }
// Stored places count from 1 although the array counts from 0: place 0 is kept under
// "activeSlot1". Hero keys use the team number as it is.
std::string activeKey(size_t place) { return fmt::format("activeSlot{}", place + 1); }

}  // namespace

// names

void HeroTeam::readHeroNames(const XmlElement& file) {
    checkRows(file, "data/heroNames", {{"names", {"pool", "list"}}});
    namePools.clear();
    for (const XmlElement& row : file.children) {
        const std::string name(row.attribute("pool", ""));
        if (name != "surname" && name != "generic" && !valueNamed<ENUM_HeroClass>(name))
            logError("data/heroNames:{}: nobody draws from the pool '{}'", row.line, name);
        // Rows with the same pool name add to one list. A name that was just logged as unknown
        // gets its pool all the same.
        std::vector<std::string>& pool = namePools[name].all;
        for (std::string& hero : splitText(row.attribute("list", ""), ',')) pool.push_back(std::move(hero));
    }
}

std::string HeroTeam::generateHeroName(ENUM_HeroClass heroClass, bool unique) {
    const HeroClass* own = heroClassOf(heroClass);
    // A class unknown to heroClassOf() draws from "generic", and so does a known one when the
    // random number is 0.33 or less. The index operator creates an empty pool for a missing name,
    // so drawing from it gives an empty text.
    NamePool& firstNames = namePools[own && Random::uniform() > 0.33f ? std::string(own->name) : "generic"];
    // This may insert a pool, but std::map keeps references to its other elements valid, so
    // firstNames still holds.
    NamePool& surnames = namePools["surname"];
    return unique ? firstNames.next() + " " + surnames.next() : firstNames.any() + " " + surnames.any();
}

// hiring

std::string_view HeroTeam::GetFirstAbilityName(ENUM_HeroClass heroClass) {
    const HeroClass* own = heroClassOf(heroClass);
    return own ? own->firstAbility : std::string_view();
}

// An empty name asks for a generated one, drawn with any(), so it uses up nothing that next()
// would hand out.
HeroRecord HeroTeam::createNewHero(ENUM_HeroClass heroClass, std::string_view name) {
    const auto hero = std::make_shared<GE_HeroDataFile>();
    hero->heroClass = heroClass;
    hero->TimesDied = 1;  // counts his generation, which players see; a save knows none below the first
    hero->setHeroName(name.empty() ? generateHeroName(heroClass, false) : name);
    // For an unknown class GetFirstAbilityName() gives an empty name, which must not be added as a
    // skill.
    if (heroClassOf(heroClass)) hero->addSkillBySkillName(GetFirstAbilityName(heroClass), 1);
    return hero;
}

HeroRecord HeroTeam::createRandomHero() {
    const auto classes = heroClasses();
    return createNewHero(classes[static_cast<size_t>(RVTools::randomIndex(classes.size()))].id);
}

void HeroTeam::addHeroToTeam(const HeroRecord& hero) {
    // Refuses only the very same record under its own number. A different hero whose teamIndex is
    // taken passes, as he gets a new number below.
    if (const auto member = heroTeam.find(hero->teamIndex); member != heroTeam.end() && member->second == hero) {
        logError("could not add hero to team, key already taken in team dictionary: {}", hero->teamIndex);
        return;
    }
    // The lowest free number wins: with 0, 1 and 3 taken, he becomes 2.
    int number = 0;
    while (heroTeam.contains(number)) ++number;
    // Numbers run from 0 to 8. Saving and loading go no further, so a hero with number 9 would be
    // lost.
    if (number >= largestTeam) {
        logError("could not assign a valid team index to new hero - all slots appear taken");
        return;
    }
    hero->teamIndex = number;
    heroTeam.emplace(number, hero);
    // If a battle place already names this number, he fills it by joining, and a second place
    // would put him there twice.
    if (getTeamIndexAlreadyInUse(number)) return;
    const auto free = std::ranges::find_if(activeHeroSlots, [](int active) { return active < 0; });
    if (free != activeHeroSlots.end()) *free = number;
}

// who is who

const std::map<int, HeroRecord>& HeroTeam::getHeroTeam() { return heroTeam; }

HeroRecord HeroTeam::getHerobyClass(ENUM_HeroClass heroClass) {
    // With several heroes of one class, the one with the lowest number is found.
    for (const auto& [number, hero] : heroTeam)
        if (hero->heroClass == heroClass) return hero;
    return nullptr;
}

HeroRecord HeroTeam::getHeroByName(std::string_view name) {
    for (const auto& [number, hero] : heroTeam)
        if (hero->heroName() == name) return hero;
    logWarning("no hero by the name of {}", name);
    return nullptr;
}

HeroRecord HeroTeam::getNextTeamMember(const HeroRecord& hero) {
    if (heroTeam.empty()) {
        logError("getNextTeamMember() > returning null");
        return nullptr;
    }
    // Compares the pointers, not what the records contain, so a copy of a member counts as a
    // stranger.
    auto place = std::ranges::find(heroTeam, hero, &std::pair<const int, HeroRecord>::second);
    // A stranger and the last member both lead to the first. The order of the two tests matters,
    // as end() must not be incremented.
    if (place == heroTeam.end() || ++place == heroTeam.end()) place = heroTeam.begin();
    return place->second;
}

HeroRecord HeroTeam::getPrevTeamMember(const HeroRecord& hero) {
    if (heroTeam.empty()) {
        logError("getPrevTeamMember() > returning null");
        return nullptr;
    }
    auto place = std::ranges::find(heroTeam, hero, &std::pair<const int, HeroRecord>::second);
    // The first member wraps round to the last. A stranger gives end() already, so he leads to the
    // last one too.
    if (place == heroTeam.begin()) place = heroTeam.end();
    return std::prev(place)->second;
}

int HeroTeam::getNumHeroesAlive() {
    return static_cast<int>(
        std::ranges::count_if(heroTeam, [](const auto& member) { return !member.second->IsDead(); }));
}

// Looks at the battle places only, not at the team. Asked for -1, it tells whether a place is
// empty.
bool HeroTeam::getTeamIndexAlreadyInUse(int teamIndex) { return std::ranges::count(activeHeroSlots, teamIndex) > 0; }

// payments

bool HeroTeam::buyRevival(GE_HeroDataFile& hero) {
    const int gems = hero.GetReviveCost();
    // A cost of 0 means there is nothing to buy. It has to be caught before pay(), which would
    // accept a price of nothing.
    if (gems == 0 || !Progress::pay({.gems = gems})) return false;
    hero.ReviveHero();
    AchievementManager::AchievementHeroRevived();
    dataSave_heroTeam();
    return true;
}

bool HeroTeam::buySkillReset(GE_HeroDataFile& hero) {
    const int gems = hero.getSkillResetCost();
    if (gems == 0 || !Progress::pay({.gems = gems})) return false;
    hero.skillRanks.clear();
    // The equipped abilities go with the ranks, or they would still name skills that he no longer
    // has.
    hero.equippedAbilityID_A.clear();
    hero.equippedAbilityID_B.clear();
    hero.addSkillBySkillName(GetFirstAbilityName(hero.heroClass), 1);  // which he equips
    dataSave_heroTeam();
    return true;
}

std::vector<HeroRecord> HeroTeam::reviveForFree() {
    // Taken from the array's type, so that the squad grows with activeHeroSlots; now it is 3.
    constexpr int squad = std::tuple_size_v<decltype(activeHeroSlots)>;
    if (Progress::getNumGems() > 0 || getNumHeroesAlive() >= squad) {
        constexpr int mostMarked = 2, lastEasyLevel = 9, neverAgain = 999;
        // Level places count from 0, so more than 9 means that the eleventh level or a later one
        // is completed. An engineer in the team is enough as well.
        const bool isOnHisOwn =
            Progress::GetLastLevelCompleted() > lastEasyLevel || getHerobyClass(ENUM_HeroClass::engineer);
        // The new value lies above mostMarked, so the mark is written once and later calls leave
        // it alone.
        if (Progress::getFreeRevivesUsed() <= mostMarked && isOnHisOwn) Progress::setFreeRevivesUsed(neverAgain);
        return {};
    }
    std::vector<HeroRecord> revived;
    for (const HeroClass& next : heroClasses()) {
        const HeroRecord hero = getHerobyClass(next.id);
        // Classes are tried in their listed order, and the first one without a hero in the team
        // ends the search. The living are counted anew each time, so it also stops as soon as a
        // squad is complete.
        if (!hero || getNumHeroesAlive() >= squad) break;
        if (hero->GetReviveCost() == 0) continue;  // he is alive, or stays dead
        hero->ReviveHero();
        revived.push_back(hero);
    }
    if (!revived.empty()) dataSave_heroTeam();
    return revived;
}

// saving

void HeroTeam::forgetTeam() {
    heroTeam.clear();
    activeHeroSlots.fill(-1);
}

void HeroTeam::dataSave_heroTeam() {
    for (int number = 0; number < largestTeam; ++number) {
        const auto hero = heroTeam.find(number);
        // Numbers without a hero are overwritten with an empty text. Otherwise a hero stored there
        // earlier would come back with the next load and be counted by countStoredHeroes().
        RVLocalStorage::setString(heroKey(number), hero == heroTeam.end() ? std::string() : hero->second->serialize());
    }
    for (size_t place = 0; place < activeHeroSlots.size(); ++place)
        RVLocalStorage::setInt(activeKey(place), activeHeroSlots[place]);
    // Every hire, purchase, revival, mission and new game ends here: from now on it outlasts a crash.
    RVLocalStorage::saveAll();
}

int HeroTeam::countStoredHeroes() {
    int count = 0;
    for (int number = 0; number < largestTeam; ++number) count += !RVLocalStorage::getString(heroKey(number)).empty();
    return count;
}

// Only memory is renumbered here. The stored heroes and places keep their old numbers, which still
// match each other, until dataSave_heroTeam() writes both anew.
void HeroTeam::dataLoad_heroTeam() {
    heroTeam.clear();
    std::map<int, int> newNumbers;  // by stored number: gaps between heroes close
    for (int stored = 0; stored < largestTeam; ++stored) {
        const std::string line = RVLocalStorage::getString(heroKey(stored));
        if (line.empty()) continue;
        const auto hero = std::make_shared<GE_HeroDataFile>();
        hero->deserializeData(line);
        // A true result means that the record was changed, so it is written back, under the number
        // it was stored with and before it gets its new one.
        if (hero->limitDeath()) RVLocalStorage::setString(heroKey(stored), hero->serialize());
        // The size is read before the hero is inserted, so numbers follow on without gaps: stored
        // heroes 0, 2 and 5 become 0, 1 and 2.
        hero->teamIndex = newNumbers[stored] = static_cast<int>(heroTeam.size());
        heroTeam.emplace(hero->teamIndex, hero);
    }

    // Where none is stored, the first hero steps in.
    for (size_t place = 0; place < activeHeroSlots.size(); ++place) {
        // Translates the stored number: with heroes 0, 2 and 5, a stored 5 becomes 2. A number
        // that no hero was stored under, such as -1, leaves the place empty.
        const auto hero = newNumbers.find(RVLocalStorage::getInt(activeKey(place), 0));
        activeHeroSlots[place] = hero == newNumbers.end() ? -1 : hero->second;
    }

    // Nobody stands in two places: the later ones go.
    for (size_t place = 1; place < activeHeroSlots.size(); ++place) {
        int& active = activeHeroSlots[place];
        // Empty places may repeat. Others are compared with the places before them only, so the
        // first one keeps its hero: 1, 1, 1 becomes 1, -1, -1.
        if (active < 0 || !std::ranges::count(std::span(activeHeroSlots).first(place), active)) continue;
        logWarning("_activeHeroSlot{0} & ({1}) have the samme hero index > _activeHeroSlot{0}: {2}", place + 1,
                   place == 1 ? "1 or 3" : "1 or 2", active);
        active = -1;
        RVLocalStorage::setInt(activeKey(place), -1);
    }
}
