// Builds all tables when the game starts, and settles what its texts and its controls depend on.
#include <stdexcept>

#include "engine/log/Log.h"
#include "engine/resources/Resources.h"
#include "engine/routines/Routine.h"
#include "framework/GE_Settings.h"
#include "gamedata/GE_GameData.h"

namespace {

constexpr std::string_view trademarkSign = "™";
// Holds either the sign or nothing, as init decides. TM() hands out a reference to this string, so
// a later change shows through it.
std::string trademark(trademarkSign);

// A missing table ends in an exception, since the readers need its contents.
XmlElement table(std::string_view path) {
    auto file = Resources::xml(path);
    if (!file) throw std::runtime_error(fmt::format("failed to find asset: {}", path));
    return std::move(*file);
}

}  // namespace

// A coroutine whose yielded numbers rise to 100 as progress. The trademark is settled first,
// before any text is read.
Routine GE_GameData::init() {
    trademark = GE_Settings::useTM ? std::string_view() : trademarkSign;
    clearListsAndDictionaries();
    co_yield 5;
    readHeroNames(table("data/heroNames"));
    co_yield 15;
    readTowers(table("data/gamedata"));
    co_yield 30;
    readHeroClassTexts(table("data/heroClasses"));
    co_yield 50;
    readGear(table("data/gear"));
    co_yield 70;
    readLevels(table("data/levels"));
    co_yield 90;
    GenerateNewBulletinSeeds();
    readBulletins(table("data/bulletins"));
    co_yield 100;
}

const std::string& GE_GameData::TM() { return trademark; }

// The search goes on behind the inserted text, or replacing the sign with itself would never end.
// If the trademark is empty, "A™B" becomes "AB" and the search resumes at the B.
std::string GE_GameData::withTrademark(std::string text) {
    for (size_t place = 0; (place = text.find(trademarkSign, place)) != std::string::npos; place += trademark.size())
        text.replace(place, trademarkSign.size(), trademark);
    return text;
}

ENUM_INPUTMODE GE_GameData::getInputMode() {
    return GE_Settings::RightClick ? ENUM_INPUTMODE::RTS : ENUM_INPUTMODE::leftClick;
}
// The mode is kept as one bool, so anything other than RTS reads back as leftClick.
void GE_GameData::setInputMode(ENUM_INPUTMODE mode) { GE_Settings::RightClick = mode == ENUM_INPUTMODE::RTS; }
