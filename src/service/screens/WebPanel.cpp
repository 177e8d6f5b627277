/*
 * Puts a factory into WebView::open, so that opening a page creates a WebPanel with a service
 * screen instead. The panel owns that screen: its constructor adds, fills and shows it, its
 * destructor hides and destroys it. The player's answer goes back through the listener as the
 * message "open" or "close", and the back key counts as "close".
 */
#include "service/screens/WebPanel.h"

#include <fmt/format.h>
#include <utility>

#include "engine/net/WebAddress.h"
#include "engine/platform/Device.h"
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
        UIO_Sheet& sheet = createSheet("WebPage/Title");
        addText(sheet, Translation::GetFormattedTranslation("WebPage/Text", {place}));
        addButton(
            sheet.foot(), "WebPage/Open", "action_open", [this] { say("open"); }, Palette::gcol_btnOrange);
        addButton(sheet.foot(), "WebPage/Close", "action_close", [this] { say("close"); });
        sheet.settle();
    }
    void goBackHandler() override { say("close"); }

private:
    void say(const std::string& message) const {
        // The handler may destroy the panel, and with it this screen and its listener. The copy
        // keeps the function alive until it returns, and nothing of this object is used after the
        // call.
        const auto tell = listener.onMessage;  // the panel may go meanwhile
        tell(message);
    }
};

class WebPanel : public WebView {
public:
    WebPanel(const std::string& address, Listener listener) {
        static int number = 0;  // one page may lie over another
        // The rising number gives each panel's screen a name of its own: webPage1, webPage2 and so
        // on.
        screen = ServiceOverlay::instance()->addUIScreen<WebPanelScreen>(fmt::format("webPage{}", ++number));
        const std::optional<WebAddress> page = WebAddress::parse(address);
        // An address that can't be parsed, or has no host, is shown under the game's title. Place
        // and listener are filled in before show(), because the layout writes the place into its
        // text.
        screen->place = page && !page->host.empty() ? page->host : Device::title();  // of the game's own pages
        screen->listener = std::move(listener);
        screen->show();
    }
    ~WebPanel() override {
        // The screen may have been destroyed before its panel; then there is nothing left to clear
        // away.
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
