// Buttons side by side, of which one is on: ON and OFF, or how much of something. Its place is the middle of the row.
//
//     auto* row = createCustomObject<UIO_ChoiceRow>("gore");
//     row->build({.labels = {"OFF", "LOW", "MED", "HIGH"}, .chosen = 2, .choose = [](int amount) { ... }});
#pragma once

#include <functional>
#include <string_view>
#include <vector>

#include "framework/screens/RVSpriteString.h"
#include "framework/screens/RVUIInteraction.h"

class UIO_ChoiceRow : public RVBaseObject {
public:
    struct Choices {
        std::vector<std::string_view> labels;
        int chosen = 0;
        std::function<void(int index)> choose;  // hears of every click, of that on the chosen button as well
        SfxItem sound = {};
        Vec2 buttonScale{1.0f};
        float overlap = 0.0f;                                        // of neighbours
        enum class Flash { None, Chosen, All } flash = Flash::None;  // when the row appears
    };
    void build(const Choices& choices);  // once
    void show(int chosen);
    RVBaseObject& button(int index) const { return *buttons[static_cast<size_t>(index)]; }

private:
    std::vector<Ref<RVBaseObject>> buttons;
};
