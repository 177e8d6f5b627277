/*
 * Moves whole branches of the scene to a layer, picks random indices, rewrites names for display
 * and scales models into a frame. The name helpers go through the text byte by byte, and
 * ToUpperFromCamelCase chains two of them. The fitting measures a model with boxOf before it
 * scales and again after each scaling.
 */
#include "framework/tools/RVTools.h"

#include <algorithm>
#include <cctype>

#include "engine/math/Random.h"
#include "engine/platform/Device.h"
#include "engine/render/MeshRenderer.h"

namespace {

// The cast matters here and in the next two: the functions of cctype are undefined for negative
// values, which bytes above 127 have where char is signed.
char upper(char letter) { return static_cast<char>(std::toupper(static_cast<unsigned char>(letter))); }
bool isSpace(char letter) { return std::isspace(static_cast<unsigned char>(letter)) != 0; }
bool isLower(char letter) { return std::islower(static_cast<unsigned char>(letter)) != 0; }

Bounds boxOf(const SceneObject& model) {
    Bounds box;
    for (const MeshRenderer* renderer : model.getAllBelow<MeshRenderer>()) {
        const Bounds own = renderer->bounds();
        if (box.size().z == 0.0f)
            box = own;  // flat pictures do not count once something solid comes
        else
            box.add(own);
    }
    return box;
}

}  // namespace

void RVTools::recursiveLayerChange(SceneObject& object, std::string_view layerName) {
    object.setLayerOfAll(Layer(layerName));
}

int RVTools::randomIndex(size_t count) {
    if (count == 0) return -1;
    // Even a draw of exactly 1 stays in range: with 4 entries it gives 3.9999, cut to 3.
    const int index = static_cast<int>(Random::uniform() * (static_cast<float>(count) - 0.0001f));
    return std::min(index, static_cast<int>(count) - 1);  // the little less is lost in a long list
}

Vec3 RVTools::getCentroidalScreenPosition(Vec3 position) {
    return position -
           Vec3(static_cast<float>(Device::width()) * 0.5f, static_cast<float>(Device::height()) * 0.5f, 0.0f);
}

std::string RVTools::ToSpaceSeparatedStringFromCamelCase(std::string_view text) {
    std::string words;
    for (const char letter : text) {
        // The size is below 2 only before the first letter, which thus gets a space and a capital
        // even when it is small. Digits count as word starts, so "level10" gives " Level 1 0", and
        // spaces in the text are dropped.
        if (words.size() >= 2 && isLower(letter))
            words += letter;
        else if (!isSpace(letter))
            words.append({' ', upper(letter)});
    }
    return words;
}

std::string RVTools::ToUpper(std::string_view text) {
    std::string words(text);
    std::ranges::transform(words, words.begin(), upper);
    return words;
}

std::string RVTools::ToUpperFromCamelCase(std::string_view text) {
    return ToUpper(ToSpaceSeparatedStringFromCamelCase(text));
}

std::string RVTools::ToCapitalCase(std::string_view text) {
    std::string words(text);
    bool isFirst = true;
    for (char& letter : words) {
        if (isFirst) letter = upper(letter);
        isFirst = isSpace(letter);
    }
    return words;
}

Vec3 RVTools::Fit3DModelToFrame(SceneObject& model, float width, float height, bool scaleIfSmaller) {
    Bounds box = boxOf(model);
    if (!scaleIfSmaller && box.size().y <= height && box.size().x <= width) return box.center();
    if (box.size().z > 0.0f) {  // a flat model keeps its scale
        model.setLocalScale(width / box.size().z);
        // The first scaling changed the height too, so the test below needs a new box.
        box = boxOf(model);
    }
    if (box.size().y > height) {
        // This step only shrinks: a box 4 high in a frame of 2 halves the current scale. The
        // factor is needed because setting a scale replaces the one before.
        model.setLocalScale(height / box.size().y * model.localScale().x);
        box = boxOf(model);
    }
    return box.center();
}
