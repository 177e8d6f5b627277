/*
 * Builds small widgets from sprites, texts and buttons. conditionCheck, stepsBar and
 * customerSupportButton create their parts through the screen they lie on, make them their
 * children and set _w and _h, by which others can place them. The remaining ones only prepare a
 * text or an action for their base class.
 */
#include "service/screens/SmallWidgets.h"

#include <fmt/format.h>

#include "engine/platform/Device.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/Palette.h"
#include "service/backend/FirebaseAnalyticsManager.h"
#include "service/core/Links.h"
#include "service/core/ServiceBase.h"
#include "service/core/Translation.h"

void conditionCheck::build() {
    const auto add = [this](std::string_view sprite) {
        RVBaseObject* mark = uiScreen()->createSpriteNamed(sprite);
        mark->object().setParent(&object());
        mark->LPZ();
        return mark;
    };
    well = add("gMarkRight");
    wrong = add("gMarkWrong");
    errorRed = add("gMarkError");
    // The size is that of one mark, since no two are visible together. It stays the same when all
    // are hidden, so a layout beside it doesn't jump.
    _w = well->w();
    _h = well->h();
    hide();
}

void conditionCheck::setCondition(bool isWell) { show(isWell ? well.get() : wrong.get()); }
void conditionCheck::setError() { show(errorRed.get()); }
void conditionCheck::hide() { show(nullptr); }

void conditionCheck::show(const RVBaseObject* mark) {
    // Needs all three marks, so build() must have run. With nullptr none of them matches, and all
    // are hidden.
    for (const Ref<RVBaseObject>& each : {well, wrong, errorRed}) each->setVisible(each == mark);
}

void stepsBar::build(int steps, int done) {
    constexpr float length = 60.0f, thickness = 8.0f, gap = 8.0f;
    // There is one gap less than there are bars: 3 steps give 3 * 68 - 8 = 196. The bars' middles
    // then lie at 30 - 98 + 68 * step, which is -68, 0 and 68. At least one step is expected.
    _w = static_cast<float>(steps) * (length + gap) - gap;
    _h = thickness;
    for (int step = 0; step < steps; ++step) {
        RVBaseObject* bar = uiScreen()->createSpriteNamed("gWhiteSquare");
        bar->object().setParent(&object());
        bar->object().setLocalPosition({length * 0.5f - w2() + static_cast<float>(step) * (length + gap), 0.0f, -1.0f});
        // Divided by the sprite's own size, so that a bar measures 60 by 8 whatever the size of
        // the square.
        bar->object().setLocalScale({length / bar->w(), thickness / bar->h(), 1.0f});
        RVMeshUtil::setMeshColorOnGameObject(bar->object(),
                                             step < done ? Palette::gcol_btnOrange : Palette::gcol_btnBlue);
    }
}

void gameNameFormat::build(std::string_view GAMENAME, const RichTextLook& look) {
    setText(Translation::GetFormattedTranslation(GAMENAME, {Device::title()}), look);
}

std::string customerSupportButton::versionNumber() { return fmt::format("{} ({})", Device::version(), serviceVersion); }

// Makes the same choice as OpenCustomerSupport: the callback in the registration app, the support
// link elsewhere. The two must change together, or a button would show that leads nowhere.
bool customerSupportButton::hasPlace() {
    return serviceBase().IsRegistrationApp() ? bool(helpDeskShowFaqsCallback) : !serviceBase().SupportLink().empty();
}

void customerSupportButton::OpenCustomerSupport() {
    if (!serviceBase().IsRegistrationApp())
        Links::ProcessCVOpenURL(serviceBase().SupportLink());
    else if (helpDeskShowFaqsCallback)
        helpDeskShowFaqsCallback();
}

void customerSupportButton::build(float width, ListScroll* scroll) {
    const auto open = [] {
        ServiceAnalytics::SendInteractionAnalyticsButton("goto_customer_support");
        OpenCustomerSupport();
    };
    button = uiScreen()->createCustomObject<UIO_TextButton>("support");
    button->build(Translation::GetTranslation("Hub/Support"), {.width = width, .scroll = scroll}, open);
    version = uiScreen()->createCustomObject<UIO_RichText>("version");
    Color pale = Palette::gcol_btnBlue;
    pale.a = 0.6f;
    version->setText(versionNumber(), {.size = 16.0f, .color = pale, .isPlain = true});

    constexpr float gap = 4.0f;
    _w = width;
    // Both parts must have their content by now, and the size must be set before h2() is used
    // below. With a button of 60 and a text of 20 the height is 84; the button's middle lies at 42
    // - 30 = 12 and the text's at 10 - 42 = -32, which leaves the gap of 4 between them.
    _h = button->h() + gap + version->h();
    button->object().setParent(&object());
    button->object().setLocalPosition({0.0f, h2() - button->h2(), -1.0f});
    version->object().setParent(&object());
    version->object().setLocalPosition({0.0f, version->h2() - h2(), -1.0f});
}

void storeRedirectButton::build(std::string_view label, const std::string& storeURL, const Look& look) {
    // The address is copied, because the press comes long after the caller's string may be gone.
    const auto open = [storeURL] {
        ServiceAnalytics::SendInteractionAnalyticsButton("goto_store");
        Links::ProcessCVOpenURL(storeURL);
    };
    UIO_TextButton::build(label, look, open);
}
