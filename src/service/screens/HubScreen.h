// The base of the service's screens and pop-ups. It builds its content when it is shown, and again when the window has
// turned; hidden, it keeps what it knows and no objects.
//
// One class lays out both forms: units count along the shorter side of the window, which has 768 of them.
#pragma once

#include <string>
#include <vector>

#include "framework/screens/RVUIScreenBase.h"
#include "framework/widgets/UIO_RichText.h"
#include "framework/widgets/UIO_Sheet.h"
#include "framework/widgets/UIO_TextButton.h"
#include "service/core/ServiceHub.h"

// A button for the middle of a sheet.
struct HubButton {
    std::string_view label, action_data;  // a term, and what events call it; empty: it reports itself
    std::function<void()> press;
};

// Each has cameras of its own, so that nothing of what lies under it shines through.
class HubScreen : public RVUIScreenBase, public ServiceScreen {
public:
    // life, driven by the service's screen stack
    void show() final;
    void hide() final;
    void comeForward() final;
    bool isShown() const final { return isOpen; }
    std::string screenName() const final;  // the key, and the form

    // For derived classes. createScreenArrangement() builds the content, whenever it is called.
    virtual void whenShown() {}   // before the content is built
    virtual void whenHidden() {}  // after it has gone
    void goBackHandler() override {}

    bool handleUp(int finger, Vec3 position) override;
    std::span<const Touch> touches() const override;
    float wheel() const override;
    void playKey(const RVBaseObject& field, bool isDone) override;

    // for events: the last control that was let go
    static const std::string& pressedControl() { return pressed; }
    static void rememberPress(const RVBaseObject& control);

    // How many screens it lies above.
    void setStorey(int storey);
    int storey() const { return ownStorey; }
    Camera* screenCamera() const override { return camera.get(); }

    bool isPortrait() const { return height() > width(); }
    void layOutAgain();  // the window has another size

protected:
    void dismiss();  // closes this screen, and no other; a full one only while no pop-up lies over it

    void init(RVCoreSystem* parentSystem) override;
    void playClick(const SfxItem& sound, const RVBaseObject* control) override;  // a cue of the service

    // For most screens: a sheet in the middle, with all behind it dimmed and out of reach. Titles and labels are given
    // as terms of data/serviceTexts, texts as they are shown. Buttons report themselves to analytics before they act;
    // without action_data, what they do is reported elsewhere.
    UIO_Sheet& createSheet(std::string_view title, UIO_Sheet::Look look = {});
    UIO_RichText& addText(UIO_Sheet& sheet, std::string_view text, TextAlign align = TextAlign::Center);
    UIO_TextButton& addButton(UIO_Column& column, std::string_view label, std::string_view action_data,
                              std::function<void()> press, const Color& color = Palette::gcol_btnBlue);
    void addButtons(UIO_Sheet& sheet, const std::vector<HubButton>& buttons);  // smaller ones, two in a row
    static void reportPopup(std::string_view type, std::string_view context);  // "input", "notice" or "error"
    static std::function<void()> reported(std::string_view action_data, std::function<void()> press);

private:
    Camera& addCamera(std::string_view layer);
    void fitCameras() const;

    inline static std::string pressed;

    Ref<Camera> camera, maskCamera;
    int ownStorey = 0;
    bool isOpen = false;
};
