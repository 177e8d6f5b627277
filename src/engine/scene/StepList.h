// The components that step, in their fixed order: by class order, parents before children, then as created.
#pragma once

#include <cstdint>
#include <vector>

class Component;

class StepList {
public:
    static StepList& instance();

    void add(Component& component);        // steps from the next frame on
    void noteChange() { changed = true; }  // a listed component fell asleep, died or changed its place in the order

    void run();     // one frame
    void settle();  // drops and sorts what changed; must run before dead components are freed

    static uint64_t keyOf(int order, int depth, uint64_t serial);

private:
    struct Entry {
        uint64_t key;
        Component* component;
    };

    std::vector<Entry> entries;  // sorted by key; never changes while the frame runs
    std::vector<Entry> arriving;
    std::vector<Entry> merged;  // kept for its memory
    bool changed = false;
};
