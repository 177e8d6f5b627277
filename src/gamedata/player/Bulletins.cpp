/*
 * Holds the texts read from two data files and chooses which one to show. Bulletins are kept in
 * lists by kind, and most random ones are picked by a seed, so the same text comes back until
 * GenerateNewBulletinSeeds runs. The news itself depends on how the last mission ended and on the
 * player's place in the campaign or the endless levels. Class texts are looked up by the name of
 * the hero class.
 */
#include "gamedata/player/Bulletins.h"

#include <map>
#include <vector>

#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "engine/resources/Xml.h"
#include "framework/tools/RVTools.h"
#include "framework/tools/TableRows.h"
#include "gamedata/kinds/EnumNames.h"
#include "gamedata/kinds/LevelList.h"
#include "gamedata/kinds/Product.h"
#include "gamedata/player/Progress.h"

namespace {

std::map<std::string, std::vector<std::string>, std::less<>> texts;  // by kind
// While these are 0, the first text of each kind is picked.
int lossSeed = 0, noticeSeed = 0, sloganSeed = 0;

struct ClassTexts {
    std::string description, traits;
};
std::map<std::string, ClassTexts, std::less<>> classTexts;

// A kind gets its list only when a text is added to it, and a kind without one gets the single
// blank text. So callers may divide by the size or draw an element unchecked.
const std::vector<std::string>& textsOfKind(std::string_view kind) {  // never empty
    static const std::vector<std::string> nothingToSay = {""};
    const auto found = texts.find(kind);
    return found == texts.end() ? nothingToSay : found->second;
}

// The remainder brings any seed into the list: seed 700 with 6 texts gives 4, the fifth text. The
// reference holds until the bulletins are read again.
const std::string& pick(std::string_view kind, int seed) {
    const auto& list = textsOfKind(kind);
    return list[static_cast<size_t>(seed) % list.size()];
}

template <class Level>
std::string bulletinOf(const std::vector<Level>& levels, int place) {
    const int count = static_cast<int>(levels.size());
    // Places wrap round at both ends. The remainder of a negative number is negative in C++, hence
    // the added count: of 5 levels, place -1 gives (-1 + 5) % 5 = 4, the last, and place 7 gives
    // 2.
    return count == 0 ? std::string() : levels[static_cast<size_t>((place % count + count) % count)].bulletinMessage;
}

// Of the last mission if it was lost, else of the campaign's level at that place.
std::string bulletinFor(int campaignPlace, int endlessPlace) {
    // A loss in the campaign ignores the place and takes a text by seed. Without a loss, -1 means
    // that no level is completed yet.
    if (LevelList::lastLevelLost)
        return LevelList::lastLevelEndless ? bulletinOf(LevelList::getEndlessLevels(), endlessPlace)
                                           : Bulletins::GetRandomBulletinLoss();
    return campaignPlace == -1 ? pick("noNews", 0) : bulletinOf(LevelList::getCampaignLevels(), campaignPlace);
}

// A class without texts gets a shared blank pair, static so that the reference stays valid.
const ClassTexts& textsOf(ENUM_HeroClass id) {
    static const ClassTexts none;
    const HeroClass* heroClass = heroClassOf(id);
    const auto found = classTexts.find(heroClass ? heroClass->name : "");
    return found == classTexts.end() ? none : found->second;
}

}  // namespace

void Bulletins::readBulletins(const XmlElement& file) {
    checkRows(file, "data/bulletins",
              {{"noNews", {"text"}},
               {"loss", {"text"}},
               {"notice", {"text"}},
               {"slogan", {"text"}},
               {"freeRevive", {"text"}},
               {"heroDied", {"text"}}});
    // Reading again replaces the texts instead of adding to them.
    texts.clear();
    for (const XmlElement& row : file.children)
        texts[row.name].push_back(Product::withTrademark(std::string(row.attribute("text", ""))));
}

void Bulletins::readHeroClassTexts(const XmlElement& file) {
    checkRows(file, "data/heroClasses", {{"heroClass", {"name", "description", "traits"}}});
    classTexts.clear();
    for (const XmlElement& row : file.children) {
        const std::string name(row.attribute("name", ""));
        // An unknown name is logged, but its row is stored all the same. Of two rows with one
        // name, the later wins.
        if (!valueNamed<ENUM_HeroClass>(name)) logError("data/heroClasses:{}: there is no '{}'", row.line, name);
        classTexts[name] = {Product::withTrademark(std::string(row.attribute("description", ""))),
                            std::string(row.attribute("traits", ""))};
    }
}

void Bulletins::GenerateNewBulletinSeeds() {
    for (int* seed : {&lossSeed, &noticeSeed, &sloganSeed}) *seed = Random::below(1, 1337);
}

std::string Bulletins::getBulletinCopy() {
    return bulletinFor(Progress::GetLastLevelCompleted(), LevelList::currentLevelNum);
}
// Moves the place by the increment and uses it for both kinds of level, so that bulletins can be
// paged through without playing.
std::string Bulletins::getDebugBulletinCopy(int cheatIncrement) {
    const int place = Progress::GetLastLevelCompleted() + cheatIncrement;
    return bulletinFor(place, place);
}

const std::string& Bulletins::GetRandomBulletinLoss() { return pick("loss", lossSeed); }
const std::string& Bulletins::GetRandomBulletinExtra() { return pick("notice", noticeSeed); }
const std::string& Bulletins::GetRandomBulletinPropaganda() { return pick("slogan", sloganSeed); }
// Shares the slogan's seed, so both change together.
const std::string& Bulletins::GetRandomFreeReviveMessage() { return pick("freeRevive", sloganSeed); }
// Has no seed: each call draws anew, so two calls can give different texts.
const std::string& Bulletins::GetRandomHeroDiedMessage() {
    return RVTools::getRandomElementFromList(textsOfKind("heroDied"));
}

std::string Bulletins::getClassDescription(ENUM_HeroClass heroClass) { return textsOf(heroClass).description; }
std::string Bulletins::getClassEncyclopediaExtra(ENUM_HeroClass heroClass) { return textsOf(heroClass).traits; }
