/*
 * Reads the table of enemies from data/enemies into one list that lives as long as the program,
 * and answers questions from it. readEnemyKinds has to run first; until then the list is empty and
 * every lookup finds nothing.
 */
#include "gamedata/kinds/EnemyKinds.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/resources/Resources.h"
#include "gamedata/kinds/WholeNumbers.h"

namespace {

// Callers get references and pointers into this vector, so reading the table again invalidates the
// pointers.
std::vector<EnemyKind> kinds;

// A missing or unreadable number is logged with its row and becomes 0, not the default in
// EnemyKind: a bad "fire" gives 0, not 1.
float numberOf(const XmlElement& row, std::string_view attribute) {
    const std::optional<float> number = parseFloat(row.attribute(attribute, ""));
    if (!number) logError("data/enemies:{}: {} is no number", row.line, attribute);
    return number.value_or(0.0f);
}

}  // namespace

void readEnemyKinds() {
    // Cleared first, so a missing table leaves no kinds rather than old ones.
    kinds.clear();
    const std::optional<XmlElement> table = Resources::xml("data/enemies");
    if (!table) return logError("failed to find asset: data/enemies");
    for (const XmlElement& row : table->children)
        kinds.push_back({.name = std::string(row.attribute("name", "")),
                         .world = std::string(row.attribute("world", "")),
                         .title = std::string(row.attribute("title", "")),
                         .description = std::string(row.attribute("description", "")),
                         .health = numberOf(row, "health"),
                         .killMoney = saturated(numberOf(row, "killMoney")),
                         .damagePerSecond = numberOf(row, "damagePerSecond"),
                         .moveSpeed = numberOf(row, "moveSpeed"),
                         .physical = numberOf(row, "physical"),
                         .energy = numberOf(row, "energy"),
                         .fire = numberOf(row, "fire"),
                         .flies = row.attribute("flies", "") == "1",
                         .brings = std::string(row.attribute("brings", "")),
                         .broughtCount = saturated(numberOf(row, "broughtCount"))});
}

const std::vector<EnemyKind>& enemyKinds() { return kinds; }

// Searches from the front, so the first of two equal names wins.
const EnemyKind* enemyKindNamed(std::string_view name) {
    const auto found = std::ranges::find(kinds, name, &EnemyKind::name);
    return found == kinds.end() ? nullptr : &*found;
}
