// Articles: texts and pictures below one another, as their file says.
#include "engine/log/Log.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/Palette.h"
#include "framework/tools/RVTools.h"
#include "framework/widgets/PanelParts.h"
#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"
#include "frontend/encyclopedia/Encyclopedia.h"
#include "gamedata/kinds/Product.h"

namespace {

constexpr float margin = 10.0f;
constexpr float inFront = -5.0f;  // of the frame

// Attributes of an element of an article.
class Reader {
public:
    explicit Reader(const XmlElement& element) : element(element) {}

    std::string_view text(std::string_view key, std::string_view otherwise = "") const {
        return element.attribute(key, otherwise);
    }
    float number(std::string_view key) const {
        const std::string_view given = text(key, "0");
        const std::optional<float> value = parseFloat(given);
        if (!value) logError("encyclopedia, line {}: {}=\"{}\" is no number", element.line, key, given);
        return value.value_or(0.0f);
    }
    bool isTrue(std::string_view key) const { return RVTools::ToUpper(text(key)) == "TRUE"; }
    std::optional<Color> color() const {
        const std::string_view name = text("color");
        if (name == "white") return Palette::white;
        if (name == "blue") return Palette::gcol_btnBlue;
        if (name == "orange") return Palette::gcol_btnOrange;
        if (name == "red") return Palette::gcol_healthRed;
        return std::nullopt;
    }

private:
    const XmlElement& element;
};

RVBaseObject& createWords(RVBaseObject& page, const Reader& element, float width) {
    const std::string_view align = element.text("align");
    const std::string text = Product::withTrademark(std::string(element.text("text")));
    const bool isLoud = element.text("case") == "all caps";
    return addText(page, isLoud ? RVTools::ToUpper(text) : text, {},
                   {.font = "font_Bruntkeep_" + std::string(element.text("font", "body")),
                    .color = element.color().value_or(Palette::gcol_btnBlue),
                    .alignment = align == "centre"  ? stringAlignment::center
                                 : align == "right" ? stringAlignment::right
                                                    : stringAlignment::left,
                    .lineWidth = width});
}

RVBaseObject& createPicture(RVBaseObject& page, const Reader& element) {
    RVBaseObject& picture = *page.uiScreen()->createSpriteNamed(element.text("name"));
    if (const auto color = element.color()) RVMeshUtil::setMeshColorOnGameObject(picture.object(), *color);
    picture.object().setParent(&page.object());
    if (const float size = element.number("size"); size > 0.0f) picture.object().setLocalScale(size / picture.h());
    return picture;
}

}  // namespace

void Encyclopedia::DisplayEncyclopediaInformation(const XmlElement& document) {
    const RVBaseObject& page = *_entryContent;
    const float left = margin - page.w2(), right = page.w2() - margin;
    float end = page.h2() - 60.0f;  // of what stands there already: at first, of the title
    const RVBaseObject* previous = nullptr;
    float previousRight = 0.0f, previousY = 0.0f;
    for (const XmlElement* part : document.all("Element")) {
        const Reader element(*part);
        const std::string_view type = element.text("type"), align = element.text("align");
        if (type == "space") end -= element.number("space");
        if (type != "text" && type != "image") continue;

        const bool isText = type == "text", isBeside = align == "inline" && previous;
        const float room = right - (isBeside ? previousRight + margin : left);
        RVBaseObject& made =
            isText ? createWords(*_entryContent, element, room) : createPicture(*_entryContent, element);
        const float halfWidth = isText ? 0.0f : made.w2();
        made.object().setLocalPosition({left + halfWidth, 0.0f, inFront});
        if (align == "centre") made.setLx(0.0f);
        if (align == "right") made.setLx(right - halfWidth);
        if (isBeside) made.setLx(previousRight + margin + halfWidth);

        const float middle = (made.lBorderTop() + made.lBorderBottom()) * 0.5f;  // a text lies around its first line
        const float y = previous && element.isTrue("inline")
                            ? previousY
                            : end - margin - element.number("leadingSpace") - made.h2();
        made.setLy(y - middle);
        end = std::min(end, made.lBorderBottom() - element.number("trailingSpace"));
        previous = &made;
        previousRight = made.lBorderRight();
        previousY = y;
        if (element.isTrue("flip")) {
            const Vec3 scale = made.object().localScale();
            made.object().setLocalScale({-scale.x, scale.y, scale.z});
        }
    }
}
