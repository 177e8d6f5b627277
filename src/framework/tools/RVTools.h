// Small helpers for the scene's tree, for lists, and for names shown to the player.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/SceneObject.h"

namespace RVTools {

void recursiveLayerChange(SceneObject& object, std::string_view layerName);

// On the objects above the first one, up to and including the last.
template <class Kind>
Kind* findComponentInParentHeirarchy(const SceneObject& start, const SceneObject* last = nullptr) {
    for (const SceneObject* object = &start; object != last && object->parent(); object = object->parent())
        if (Kind* found = object->parent()->get<Kind>()) return found;
    return nullptr;
}

int randomIndex(size_t count);  // -1 when there is nothing to pick
template <class Value>
const Value& getRandomElementFromList(const std::vector<Value>& list) {  // which must not be empty
    return list[static_cast<size_t>(randomIndex(list.size()))];
}

Vec3 getCentroidalScreenPosition(Vec3 screenPosition);  // from the screen's centre instead of its corner

std::string ToSpaceSeparatedStringFromCamelCase(std::string_view text);  // "heroCoins" gives " Hero Coins"
std::string ToUpperFromCamelCase(std::string_view text);
std::string ToUpper(std::string_view text);
std::string ToCapitalCase(std::string_view text);  // the first letter of every word, the others as they are
// As it is: descriptions are written as sentences.
inline std::string ToSentenceCase(std::string_view text) { return std::string(text); }

// Scales a model until it fits a frame and returns the middle of its box. The frame's width is held against the model's
// depth: models are shown from the side.
Vec3 Fit3DModelToFrame(SceneObject& model, float width, float height, bool scaleIfSmaller = false);

}  // namespace RVTools
