// A button whose label may be in any language, and as long as it likes: it becomes smaller until it fits.
//
//     auto* ok = createCustomObject<UIO_TextButton>("ok");
//     ok->build(translated, {.width = 240.0f, .color = Palette::gcol_btnOrange}, [this] { confirm(); });
//     ok->setInteractable(false);
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "framework/screens/GameHooks.h"
#include "framework/screens/RVUIInteraction.h"
#include "framework/tools/Palette.h"

class ListScroll;
class UIO_RichText;
class UIO_SlicedPanel;

class UIO_TextButton : public RVBaseObject {
public:
    struct Look {
        float width = 240.0f, height = 60.0f;
        Color color = Palette::gcol_btnBlue;
        Color labelColor = Palette::gcol_btnTextLabelDarkBlue;
        std::string_view font = Palette::font_subHeading;
        SfxItem sound = gameHooks().positiveSound();
        ListScroll* scroll = nullptr;  // of the page it lies on, if that moves
    };
    void build(std::string_view label, const Look& look, std::function<void()> onPress);

    void setLabel(std::string_view label);
    const std::string& label() const { return ownLabel; }
    void setInteractable(bool isInteractable);  // else it is sunk, and can't be pressed
    bool isInteractable() const { return interactable; }

    void setVisible(bool visible) override;

private:
    void show();

    Look look;
    std::string ownLabel;
    bool interactable = true;
    Ref<UIO_SlicedPanel> raised, sunk;
    Ref<UIO_RichText> text;
};
