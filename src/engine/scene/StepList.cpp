/*
 * Starts and steps the listed components in key order. New ones wait in a second list until settle
 * sorts and merges them in ahead of the next pass, so a hook may add components while the loop
 * runs. A component's listed flag keeps it from being entered twice.
 */
#include "engine/scene/StepList.h"

#include <algorithm>

#include "engine/scene/Component.h"

StepList& StepList::instance() {
    static StepList list;
    return list;
}

// The order fills the top 8 bits, so it must lie in -128 to 127; the depth must stay below 65536.
// Order -1 becomes 127 and sorts before order 0 at 128, whatever the depths.
uint64_t StepList::keyOf(int order, int depth, uint64_t serial) {
    constexpr int serialBits = 40, depthBits = 16;
    return static_cast<uint64_t>(order + 128) << (serialBits + depthBits) | static_cast<uint64_t>(depth) << serialBits |
           (serial & ((uint64_t{1} << serialBits) - 1));
}

void StepList::add(Component& component) {
    if (component.listed) return;
    component.listed = true;
    arriving.push_back({component.stepKey, &component});
}

void StepList::run() {
    settle();
    for (const Entry& entry : entries) {
        Component& component = *entry.component;
        if (!component.isAwake()) continue;
        if (!component.started) {
            component.started = true;
            component.onStart();
            if (!component.isAwake()) continue;
        }
        if (component.steps) component.onStep();
    }
}

void StepList::settle() {
    if (!changed && arriving.empty()) return;
    changed = false;

    // Clears listed on whatever it drops, so that add can take it again. One that doesn't step
    // stays just until it has started.
    const auto leaves = [](const Entry& entry) {
        const Component& component = *entry.component;
        const bool stays = component.isAwake() && (component.steps || !component.started);
        if (!stays) entry.component->listed = false;
        return !stays;
    };
    std::erase_if(arriving, leaves);
    std::erase_if(entries, [&](const Entry& entry) {
        if (leaves(entry)) return true;
        if (entry.key == entry.component->stepKey) return false;
        arriving.push_back({entry.component->stepKey, entry.component});  // it changed its place in the tree
        return true;
    });
    // The place in the tree may have changed while it waited.
    for (Entry& entry : arriving) entry.key = entry.component->stepKey;

    const auto byKey = [](const Entry& left, const Entry& right) { return left.key < right.key; };
    std::ranges::sort(arriving, byKey);
    merged.resize(entries.size() + arriving.size());
    std::ranges::merge(entries, arriving, merged.begin(), byKey);
    entries.swap(merged);
    arriving.clear();
}
