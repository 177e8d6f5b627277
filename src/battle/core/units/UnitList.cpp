/*
 * Sorts unit lists in place and keeps a pool of emptied lists, from which a snapshot takes its
 * storage and to which it returns it.
 */
#include "battle/core/units/UnitList.h"

#include <algorithm>
#include <functional>
#include <limits>
#include <utility>

#include "battle/core/units/GE_BaseUnit.h"

namespace {

std::vector<UnitList> spares;

}  // namespace

// One after the other finds its place: they are nearly sorted from the last time.
void sortByMetric(UnitList& units) {
    const auto metric = [](const Ref<GE_BaseUnit>& unit) {
        return unit ? unit->genericSortingMetric : std::numeric_limits<float>::lowest();
    };
    // Everything before this entry is sorted already. It moves behind its equals: 5, 3, 4 becomes
    // 5, 4, 3.
    for (auto unit = units.begin(); unit != units.end(); ++unit)
        std::rotate(std::ranges::upper_bound(units.begin(), unit, metric(*unit), std::ranges::greater(), metric), unit,
                    unit + 1);
}

UnitList UnitSnapshot::take() {
    if (spares.empty()) return {};
    UnitList spare = std::move(spares.back());
    spares.pop_back();
    return spare;
}

void UnitSnapshot::giveBack(UnitList used) {
    // Clearing drops the entries but keeps the capacity for the next snapshot.
    used.clear();
    spares.push_back(std::move(used));
}
