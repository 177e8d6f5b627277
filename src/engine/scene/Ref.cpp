#include "engine/scene/Ref.h"

#include <algorithm>
#include <vector>

namespace {

// Component::renew finds references by their bytes, so a count of lives has nothing in common with what games count.
constexpr uint32_t firstLife = 0xB1D50000;

// Never given back to the system: references and objects may outlive everything but the process.
struct Numbers {
    std::vector<uint32_t> lives = {0};  // number 0 is nobody's
    std::vector<uint32_t> free;

    uint32_t take() {
        if (free.empty()) {
            const size_t first = lives.size();
            lives.resize(first + std::max<size_t>(first, 1024), firstLife);
            free.reserve(lives.size());  // so that a destructor never has to ask for memory
            for (size_t number = lives.size(); number-- > first;) free.push_back(static_cast<uint32_t>(number));
        }
        const uint32_t number = free.back();
        free.pop_back();
        return number;
    }
};

Numbers& numbers() {
    static Numbers& all = *new Numbers;
    return all;
}

}  // namespace

Referable::Referable() : number(numbers().take()) { lives = numbers().lives.data(); }

Referable::~Referable() {
    ++lives[number];
    numbers().free.push_back(number);
}

void Referable::endLife() {
    alive = false;
    ++lives[number];
}
