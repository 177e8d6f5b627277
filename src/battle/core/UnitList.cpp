/*
 * Keeps used unit lists in one shared pool, emptied before they go in, so take() hands out empty
 * ones.
 */
#include "battle/core/UnitList.h"

#include <utility>

namespace {

std::vector<UnitList> spares;

}  // namespace

UnitList UnitSnapshot::take() {
    if (spares.empty()) return {};
    UnitList spare = std::move(spares.back());
    spares.pop_back();
    return spare;
}

void UnitSnapshot::giveBack(UnitList used) {
    used.clear();
    spares.push_back(std::move(used));
}
