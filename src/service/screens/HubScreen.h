// The base of the service's screens and pop-ups. It builds its content when it is shown, and again when the window has
// turned; hidden, it keeps what it knows and no objects.
//
// One class lays out both forms: units count along the shorter side of the window, which has 768 of them.
#pragma once

#include <string>

#include "framework/screens/RVUIScreenBase.h"
#include "service/core/ServiceHub.h"

class HubScreen : public RVUIScreenBase, public ServiceScreen {
public:
    // life, driven by the service's screen stack
    void show() final;
    void hide() final;
    bool isShown() const final { return isOpen; }
    std::string_view screenName() const final;  // the key, and the form

    // For derived classes. createScreenArrangement() builds the content, whenever it is called.
    virtual void whenShown() {}   // before the content is built
    virtual void whenHidden() {}  // after it has gone
    void goBackHandler() override {}

    bool handleUp(int finger, Vec3 position) override;
    static const std::string& pressedControl() { return pressed; }  // for events: the last one that was let go

    bool isPortrait() const { return height() > width(); }
    void layOutAgain();  // the window has another size

protected:
    void init(RVCoreSystem* parentSystem) override;
    void playClick(const SfxItem& sound, const RVBaseObject* control) override;  // a cue of the service

private:
    inline static std::string pressed;

    bool isOpen = false;
    mutable std::string fullName;
};
