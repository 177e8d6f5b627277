#include "engine/scene/Ref.h"

#include <memory>
#include <vector>

namespace {

// Cells are never given back to the system: a reference may outlive everything but the process.
LifeCell* freeCells = nullptr;

void makeCells() {
    constexpr size_t pageSize = 1024;
    static std::vector<std::unique_ptr<LifeCell[]>>& pages = *new std::vector<std::unique_ptr<LifeCell[]>>;
    LifeCell* page = pages.emplace_back(std::make_unique<LifeCell[]>(pageSize)).get();
    for (size_t index = 0; index < pageSize; ++index) page[index].nextFree = index + 1 < pageSize ? page + index + 1 : nullptr;
    freeCells = page;
}

}  // namespace

Referable::Referable() {
    if (!freeCells) makeCells();
    cell = freeCells;
    freeCells = cell->nextFree;
}

Referable::~Referable() {
    ++cell->count;
    cell->nextFree = freeCells;
    freeCells = cell;
}

void Referable::endLife() {
    alive = false;
    ++cell->count;
}
