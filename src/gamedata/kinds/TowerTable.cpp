#include "gamedata/kinds/TowerTable.h"

#include <map>
#include <stdexcept>

#include "engine/log/Log.h"
#include "gamedata/kinds/EnumNames.h"
#include "gamedata/kinds/WholeNumbers.h"

namespace {

using TowerType = GE_GameConst::towerArchType;

constexpr std::string_view texts[] = {"icon",           "buildName",      "description",   "dmgType",
                                      "transformLinkA", "transformLinkB", "transformLinkC"};
constexpr std::string_view numbers[] = {
    "techLevel", "conversionCost", "maxLevel",   "cost",          "costInc", "health",  "healthInc",
    "aimSpeed",  "aimSpeedInc",    "resP",       "resPInc",       "resE",    "resEInc", "resF",
    "resFInc",   "resC",           "resCInc",    "dmg",           "dmgInc",  "RPS",     "RPSInc",
    "magSize",   "magSizeInc",     "reloadTime", "reloadTimeInc", "range",   "rangeInc"};

struct Value {
    std::string text;
    float number = 0.0f;
};
using Tower = std::map<std::string, Value, std::less<>>;
std::map<std::string, Tower, std::less<>> towers;

bool isRealTower(TowerType type) { return type >= TowerType::gatling && type <= TowerType::shieldEmitter; }

const Value* findValue(std::string_view function, std::string_view tower, std::string_view attribute) {
    const auto row = towers.find(tower);
    if (row == towers.end()) {
        logInfo("GE_GameData > {}() tower not found ({}) inKey: {}", function, tower, attribute);
        return nullptr;
    }
    const auto value = row->second.find(attribute);
    if (value == row->second.end()) {
        logInfo("GE_GameData > {}() key not found ({})", function, attribute);
        return nullptr;
    }
    return &value->second;
}

}  // namespace

void TowerTable::readTowers(const XmlElement& file) {
    towers.clear();
    for (const XmlElement* element : file.all("tower")) {
        const std::string id(element->attribute("type", ""));
        Tower tower;
        const auto read = [&](std::string_view name, bool isNumber) {
            const auto text = element->attribute(name);
            if (!text) {
                logError("gamedata xml is missing {} for {}", name, id);
                return;
            }
            const auto number = parseFloat(*text);
            if (isNumber && !number)
                throw std::runtime_error(fmt::format("data/gamedata: {} of {} is no number: {}", name, id, *text));
            tower.emplace(name, Value{std::string(*text), number.value_or(0.0f)});
        };
        for (const std::string_view name : texts) read(name, false);
        for (const std::string_view name : numbers) read(name, true);
        if (!towers.emplace(id, std::move(tower)).second)
            throw std::runtime_error(fmt::format("data/gamedata: tower {} is listed twice", id));
    }
    if (towers.empty()) throw std::runtime_error("data/gamedata: no towers");
}

float TowerTable::getFloatValForTower(std::string_view tower, std::string_view attribute) {
    const Value* value = findValue("getFloatValForTower", tower, attribute);
    return value ? value->number : 0.0f;
}

std::string TowerTable::getStringValForTower(std::string_view tower, std::string_view attribute) {
    const Value* value = findValue("getStringValForTower", tower, attribute);
    return value ? value->text : std::string();
}

TowerType TowerTable::GetTowerAtTechLevel(int techLevel) {
    for (const std::string_view name : enumNames(TowerType{})) {
        const TowerType type = getTowerType(name);
        if (!isRealTower(type)) continue;
        const int mission = saturated(getFloatValForTower(name, "techLevel"));
        if (saturatedSum(mission, 1) == techLevel) return type;
    }
    return TowerType::NONE;
}

std::string_view TowerTable::getTowerInternalName(TowerType type) { return nameOf(type); }
TowerType TowerTable::getTowerType(std::string_view tower) {
    return valueNamed<TowerType>(tower).value_or(TowerType::NONE);
}

std::string TowerTable::getTowerIconName(TowerType type) {
    return isRealTower(type) ? getStringValForTower(nameOf(type), "icon") : std::string();
}
std::string TowerTable::getTowerDisplayName(TowerType type) {
    return isRealTower(type) ? getStringValForTower(nameOf(type), "buildName") : std::string();
}
