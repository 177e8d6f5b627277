/*
 * Reads the towers of the balance into one list and answers questions about them by id, by type or
 * by the name of a value. TowerKind::fields passes each value with its name to a visitor:
 * RowReader fills a tower that way, and useValue finds a single value. What the data can set can
 * therefore also be asked for by name. readTowers has to run first, and another run invalidates
 * pointers handed out before.
 */
#include "gamedata/kinds/TowerTable.h"

#include <algorithm>
#include <concepts>
#include <stdexcept>

#include "engine/log/Log.h"
#include "engine/resources/Xml.h"
#include "gamedata/kinds/EnumNames.h"
#include "gamedata/kinds/WholeNumbers.h"

// Ties the attribute names in the data to the members, calling f with each name and a reference. A
// value added to TowerKind must be added here too, or it is neither read nor found by name. The id
// is missing because readTowers takes it from "type".
void TowerKind::fields(auto& f) {
    f("icon", icon), f("buildName", buildName), f("description", description);
    f("techLevel", techLevel), f("maxLevel", maxLevel);
    f("cost", cost), f("costInc", costInc), f("conversionCost", conversionCost);
    f("transformLinkA", transformLinkA), f("transformLinkB", transformLinkB), f("transformLinkC", transformLinkC);
    f("health", health), f("healthInc", healthInc);
    f("resP", resP), f("resPInc", resPInc), f("resE", resE), f("resEInc", resEInc);
    f("resF", resF), f("resFInc", resFInc), f("resC", resC), f("resCInc", resCInc);
    f("dmgType", dmgType), f("dmg", dmg), f("dmgInc", dmgInc), f("RPS", RPS), f("RPSInc", RPSInc);
    f("magSize", magSize), f("magSizeInc", magSizeInc), f("reloadTime", reloadTime), f("reloadTimeInc", reloadTimeInc);
    f("range", range), f("rangeInc", rangeInc), f("aimSpeed", aimSpeed), f("aimSpeedInc", aimSpeedInc);
}

namespace {

using TowerType = GE_GameConst::towerArchType;
using DamageType = GE_GameConst::dmgType;

// A letter's position is the number of its damage type: P is 0, E is 1, F is 2. Reading and
// writing both rely on it.
constexpr std::string_view damageLetters = "PEF";  // in the order of the damage types

std::vector<TowerKind> kinds;

// Fills a tower from its row, and knows afterwards what else the row says.
class RowReader {
public:
    RowReader(const XmlElement& row, std::string_view id) : row(row), id(id) {}

    void operator()(std::string_view name, auto& value) {
        // Noted even if the row lacks it, since reportUnknown compares the row with all the names
        // that a tower has.
        known.push_back(name);
        const auto text = row.attribute(name);
        // A missing value is logged and keeps its default from TowerKind, while one that can't be
        // read ends the loading with an exception.
        if (!text)
            logError("data/gamedata:{}: gamedata xml is missing {} for {}", row.line, name, id);
        else if (!read(*text, value))
            throw std::runtime_error(
                fmt::format("data/gamedata:{}: {} of {} can't be \"{}\"", row.line, name, id, *text));
    }

    // Call it after fields has run with this reader: before that, known is empty and each
    // attribute but "type" would be reported.
    void reportUnknown() const {
        for (const auto& [name, text] : row.attributes)
            if (name != "type" && !std::ranges::count(known, name))
                logError("data/gamedata:{}: towers have no {}, but {} does", row.line, name, id);
    }

private:
    static bool read(std::string_view text, std::string& value) { return value = text, true; }
    static bool read(std::string_view text, int& value) {
        const auto number = parseInt(text);
        value = number.value_or(0);
        return number.has_value();
    }
    static bool read(std::string_view text, float& value) {
        const auto number = parseFloat(text);
        value = number.value_or(0.0f);
        return number.has_value();
    }
    static bool read(std::string_view text, DamageType& value) {
        // find also accepts an empty text, at 0, and "EF", at 1, so the length is checked below.
        // The value is set even on failure, but then the caller throws.
        const size_t place = damageLetters.find(text);
        value = static_cast<DamageType>(place);
        return text.size() == 1 && place != damageLetters.npos;
    }

    const XmlElement& row;
    // Only a view, so the string behind it must outlive the reader, as the local id in readTowers
    // does.
    std::string_view id;
    std::vector<std::string_view> known;
};

// Hands one of a tower's values, named by a text, to a function that can use its type.
void useValue(std::string_view function, std::string_view tower, std::string_view attribute, auto use) {
    const auto kind = std::ranges::find(kinds, tower, &TowerKind::id);
    if (kind == kinds.end())
        return logError("GE_GameData > {}() tower not found ({}) inKey: {}", function, tower, attribute);
    bool isFound = false;
    const auto search = [&](std::string_view name, auto& value) {
        // Values of a type that use can't take are passed over at compile time. Asking
        // getFloatValForTower for "icon" therefore ends as a key not found, and gives 0.
        if constexpr (std::invocable<decltype(use), decltype(value)>) {
            if (name != attribute) return;
            isFound = true;
            use(value);
        }
    };
    kind->fields(search);
    if (!isFound) logError("GE_GameData > {}() key not found ({})", function, attribute);
}

// Runs once all rows are in, because a tower may turn into one listed further down. An unknown
// link is logged but stays in the tower.
void checkLinks() {
    for (const TowerKind& kind : kinds)
        for (const std::string& link : {kind.transformLinkA, kind.transformLinkB, kind.transformLinkC})
            if (!link.empty() && !TowerTable::towerKindNamed(link))
                logError("data/gamedata: unknown tower '{}' as a transformation of '{}'", link, kind.id);
}

}  // namespace

void TowerTable::readTowers(const XmlElement& file) {
    kinds.clear();
    for (const XmlElement* row : file.all("tower")) {
        const std::string id(row->attribute("type", ""));
        // Has to come before the new tower gets its id in the list, or the tower would find
        // itself. A row without a type counts as the id "", so a second such row throws as well.
        if (towerKindNamed(id))
            throw std::runtime_error(fmt::format("data/gamedata:{}: tower {} is listed twice", row->line, id));
        // This reference holds only until the next row, whose emplace_back may move the towers.
        TowerKind& kind = kinds.emplace_back();
        kind.id = id;
        RowReader reader(*row, id);
        kind.fields(reader);
        reader.reportUnknown();
    }
    if (kinds.empty()) throw std::runtime_error("data/gamedata: no towers");
    checkLinks();
}

const std::vector<TowerKind>& TowerTable::towerKinds() { return kinds; }

// The pointer leads into the list, so don't keep it across another readTowers.
const TowerKind* TowerTable::towerKindNamed(std::string_view id) {
    const auto found = std::ranges::find(kinds, id, &TowerKind::id);
    return found == kinds.end() ? nullptr : &*found;
}

float TowerTable::getFloatValForTower(std::string_view tower, std::string_view attribute) {
    float number = 0.0f;
    // useValue tests whether this can be called with a value. Without the constraint, texts would
    // pass that test and the cast below wouldn't compile.
    const auto take = [&]<class Number>(Number value) requires std::is_arithmetic_v<Number> {
        number = static_cast<float>(value);
    };
    useValue("getFloatValForTower", tower, attribute, take);
    return number;
}

std::string TowerTable::getStringValForTower(std::string_view tower, std::string_view attribute) {
    std::string text;
    // Takes values of each type, so numbers can be had as texts too: 2.5 gives "2.5", and the
    // second damage type gives "E".
    useValue("getStringValForTower", tower, attribute, [&](const auto& value) {
        if constexpr (std::same_as<std::remove_cvref_t<decltype(value)>, DamageType>)
            text = damageLetters[static_cast<size_t>(value)];
        else
            text = fmt::format("{}", value);
    });
    return text;
}

// A tower arrives one level after its own techLevel, so one with techLevel 2 is the answer for 3.
// If several match, the first in the order of enumNames wins.
TowerType TowerTable::GetTowerAtTechLevel(int techLevel) {
    for (const std::string_view name : enumNames(TowerType{})) {
        const TowerKind* kind = isTower(getTowerType(name)) ? towerKindNamed(name) : nullptr;
        if (kind && saturatedSum(kind->techLevel, 1) == techLevel) return getTowerType(name);
    }
    return TowerType::NONE;
}

std::string_view TowerTable::getTowerInternalName(TowerType type) { return nameOf(type); }
// An unknown name gives NONE, which GetTowerAtTechLevel then sorts out with isTower.
TowerType TowerTable::getTowerType(std::string_view tower) {
    return valueNamed<TowerType>(tower).value_or(TowerType::NONE);
}

// isTower comes first, so a kind that isn't a tower gives an empty text even if the data has a row
// by its name.
std::string TowerTable::getTowerIconName(TowerType type) {
    const TowerKind* kind = isTower(type) ? towerKindNamed(nameOf(type)) : nullptr;
    return kind ? kind->icon : std::string();
}
std::string TowerTable::getTowerDisplayName(TowerType type) {
    const TowerKind* kind = isTower(type) ? towerKindNamed(nameOf(type)) : nullptr;
    return kind ? kind->buildName : std::string();
}
