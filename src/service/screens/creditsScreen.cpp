#include "service/screens/creditsScreen.h"

#include <algorithm>
#include <string>

#include "engine/input/Input.h"
#include "engine/resources/Resources.h"
#include "engine/time/Time.h"
#include "framework/tools/Palette.h"
#include "framework/widgets/UIO_Page.h"
#include "framework/widgets/UIO_RichText.h"
#include "framework/widgets/UIO_Sheet.h"
#include "service/core/corvellPlusSystem.h"

void creditsScreen::createScreenArrangement() {
    constexpr float widest = 640.0f, titleBar = 60.0f;
    auto* sheet = createCustomObject<UIO_Sheet>("credits");
    const float sheetHeight = height() - 40.0f, sheetWidth = std::min(width() - 40.0f, widest);
    sheet->build(Translation::GetTranslation("Hub/Credits"), {.width = sheetWidth,
                                                              .mostHeight = sheetHeight,
                                                              .leastHeight = sheetHeight,
                                                              .isPopup = true,
                                                              .onClose = CloseScreen});
    sheet->settle();
    m_scrollContent = createCustomObject<UIO_Page>("people");
    m_scrollContent->object().setParent(&sheet->object());
    m_scrollContent->object().setLocalPosition({0.0f, -titleBar * 0.5f, -10.0f});
    m_scrollContent->build(sheetWidth, sheetHeight - titleBar - 8.0f);
    addPeople();
}

void creditsScreen::addPeople() {
    const std::optional<XmlElement> credits = Resources::xml("data/credits");
    if (!credits) return;
    const auto add = [this](const std::string& text, const Color& color, float gap) {
        auto* line = createCustomObject<UIO_RichText>("credit");
        line->setText(text, {.color = color, .width = m_scrollContent->column().width, .align = TextAlign::Center});
        m_scrollContent->column().add(*line, {.gap = gap});
    };
    for (const XmlElement* group : credits->all("names")) {
        add("<b>" + std::string(group->attribute("heading", "")) + "</b>", Palette::gcol_btnBlue, 36.0f);
        for (const XmlElement& name : group->children) add(std::string(name.attribute("is", "")), Palette::white, 4.0f);
    }
}

void creditsScreen::onStep() {
    HubScreen::onStep();
    if (!Input::touches().empty()) return;
    ListScroll& scroll = m_scrollContent->scroll;
    if (scroll.offset() < scroll.length()) scroll.jumpTo(scroll.offset() + m_scrollSpeed * Time::unscaledDelta());
}

void creditsScreen::CloseScreen() { theService().PopScreen(); }
