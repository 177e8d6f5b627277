#include "service/screens/WebPanel.h"

#include <fmt/format.h>
#include <utility>

#include "engine/net/WebAddress.h"
#include "engine/platform/Device.h"
#include "framework/widgets/UIO_RichText.h"
#include "framework/widgets/UIO_Sheet.h"
#include "framework/widgets/UIO_TextButton.h"
#include "service/backend/WebView.h"
#include "service/core/Translation.h"
#include "service/screens/HubScreen.h"
#include "service/screens/ServiceOverlay.h"

namespace {

class WebPanelScreen : public HubScreen {
public:
    std::string place;  // of the page, for people
    WebView::Listener listener;

    void createScreenArrangement() override {
        constexpr float width = 560.0f, buttonWidth = 240.0f;
        auto* sheet = createCustomObject<UIO_Sheet>("page");
        sheet->build(Translation::GetTranslation("WebPage/Title"), {.width = width, .isPopup = true});
        auto* text = createCustomObject<UIO_RichText>("place");
        text->setText(Translation::GetFormattedTranslation("WebPage/Text", {place}),
                      {.color = Palette::gcol_btnBlue, .width = sheet->innerWidth(), .align = TextAlign::Center});
        sheet->body().add(*text);
        for (const auto& [term, message] : {std::pair("WebPage/Open", "open"), {"WebPage/Close", "close"}}) {
            auto* button = createCustomObject<UIO_TextButton>(message);
            button->build(
                Translation::GetTranslation(term),
                {.width = buttonWidth,
                 .color = term == std::string_view("WebPage/Open") ? Palette::gcol_btnOrange : Palette::gcol_btnBlue},
                [this, message] { say(message); });
            sheet->foot().add(*button);
        }
        sheet->settle();
    }
    void goBackHandler() override { say("close"); }

private:
    void say(const std::string& message) const {
        const auto tell = listener.onMessage;  // the panel may go meanwhile
        tell(message);
    }
};

class WebPanel : public WebView {
public:
    WebPanel(const std::string& address, Listener listener) {
        static int number = 0;  // one page may lie over another
        screen = ServiceOverlay::instance()->addUIScreen<WebPanelScreen>(fmt::format("webPage{}", ++number));
        const std::optional<WebAddress> page = WebAddress::parse(address);
        screen->place = page ? page->host : Device::title();  // of the game's own pages
        screen->listener = std::move(listener);
        screen->show();
    }
    ~WebPanel() override {
        if (!screen) return;
        screen->hide();
        screen->object().destroy();
    }

private:
    Ref<WebPanelScreen> screen;
};

}  // namespace

void showWebPagesAsPanels() {
    WebView::open = [](const std::string& address, WebView::Listener listener) -> std::unique_ptr<WebView> {
        return std::make_unique<WebPanel>(address, std::move(listener));
    };
}
