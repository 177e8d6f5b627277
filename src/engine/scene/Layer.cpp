/*
 * Gives each layer name a place in one shared table that lasts for the whole run; that place is
 * the layer's index and so its bit in a mask.
 */
#include "engine/scene/Layer.h"

#include <algorithm>
#include <string>
#include <vector>

#include "engine/log/Log.h"

namespace {

std::vector<std::string>& names() {
    static std::vector<std::string> all = {"default"};
    return all;
}

constexpr size_t mostLayers = 32;

}  // namespace

Layer::Layer(std::string_view name) {
    std::vector<std::string>& all = names();
    const auto found = std::ranges::find(all, name);
    if (found == all.end() && all.size() == mostLayers) {
        logError("layer '{}' is one too many; it is treated as '{}'", name, all.front());
        return;
    }
    // Taken before emplace_back, which may move the table; the first new name gets index 1.
    index = static_cast<uint8_t>(found - all.begin());
    if (found == all.end()) all.emplace_back(name);
}

std::string_view Layer::name() const { return names()[index]; }

LayerMask::LayerMask(std::initializer_list<std::string_view> layerNames) {
    for (const std::string_view name : layerNames) ownBits |= Layer(name).bit();
}
