// Lists of units that others own. Entries read as none once the unit is gone.
#pragma once

#include <vector>

#include "engine/scene/Ref.h"

class GE_BaseUnit;

using UnitList = std::vector<Ref<GE_BaseUnit>>;

// By their genericSortingMetric, the greatest first; equals stay in their order, and whoever is gone comes last.
void sortByMetric(UnitList& units);

// The living units of some lists, as they are now: deaths and newcomers don't disturb whoever walks them. Its memory is
// used again and again, so that a battle needs none for it.
class UnitSnapshot {
public:
    template <class... Lists>
    explicit UnitSnapshot(const Lists&... lists) : units(take()) {
        (add(lists), ...);
    }
    ~UnitSnapshot() { giveBack(std::move(units)); }
    UnitSnapshot(const UnitSnapshot&) = delete;
    UnitSnapshot& operator=(const UnitSnapshot&) = delete;

    auto begin() const { return units.begin(); }
    auto end() const { return units.end(); }
    size_t size() const { return units.size(); }
    bool empty() const { return units.empty(); }
    const Ref<GE_BaseUnit>& operator[](size_t index) const { return units[index]; }

private:
    void add(const UnitList& list) {
        for (const Ref<GE_BaseUnit>& unit : list)
            if (unit) units.push_back(unit);
    }

    static UnitList take();
    static void giveBack(UnitList used);

    UnitList units;
};
