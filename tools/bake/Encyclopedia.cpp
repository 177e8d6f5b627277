// The encyclopedia shows what it understands of its pages, and nothing of the rest. So each page is checked for what
// players would miss. docs/encyclopedia.md tells how to write one.
#include <algorithm>
#include <fmt/format.h>
#include <set>

#include "Bake.h"
#include "XmlSource.h"

namespace bake {
namespace {

using Names = std::vector<std::string>;

// Checks a single page and produces nothing but errors. check() goes through menus, content lists
// and articles and asks for each attribute that a page may have, even where the value doesn't
// matter, so that expectNothingElse() at the end can object to the rest.
class Page {
public:
    Page(const Path& file, const std::set<std::string>& sprites) : file(file), sprites(sprites) {}

    void check() const {
        const XmlSource source(file, "encyclopedia");
        for (const XmlElement& menu : source.root().children("MenuList"))
            for (const XmlElement& item : menu.children("MenuItem")) checkItem(item);
        for (const XmlElement& list : source.root().children("ContentList")) {
            expectOneOf({"Heroes", "Towers", "SteamcrustEnemies", "HorrorEnemies", "RobotEnemies"}, list, "content");
            list.text("exceptions", "");
        }
        for (const XmlElement& article : source.root().children("Content"))
            for (const XmlElement& element : article.children("Element")) checkElement(element);
        source.expectNothingElse();
    }

private:
    void checkItem(const XmlElement& item) const {
        // The pages of a menu lie in a folder named after the menu's own file: the item "Cannon"
        // in Encyclopedia/Towers.xml needs Encyclopedia/Towers/Cannon.xml.
        const Path topic = file.parent_path() / file.stem() / (item.text("name") + ".xml");
        if (!std::filesystem::exists(topic)) item.fail(fmt::format("there is no page {}", topic.string()));
        if (item.has("icon")) expectSprite(item, "icon");
        item.number("inset", 0);
    }

    void checkElement(const XmlElement& element) const {
        expectOneOf({"text", "image", "space"}, element, "type");
        const std::string type = element.text("type");
        // Returns before the attributes of text and images are asked for, so an align or color on
        // a space counts as something unknown.
        if (type == "space") {
            element.number("space");
            return;
        }
        expectOneOf({"left", "centre", "right", "inline"}, element, "align", "left");
        expectOneOf({"white", "blue", "orange", "red"}, element, "color", "blue");
        expectOneOf({"true", "false"}, element, "inline", "false");
        // Gaps and size are read just to see that they are numbers; left out, they count as 0.
        for (const char* gap : {"leadingSpace", "trailingSpace"}) element.number(gap, 0);
        if (type == "text") {
            element.text("text");
            expectOneOf({"body", "subHeading", "heading"}, element, "font", "body");
            expectOneOf({"all caps", "lower"}, element, "case", "lower");
        } else {
            expectSprite(element, "name");
            element.number("size", 0);
            expectOneOf({"true", "false"}, element, "flip", "false");
        }
    }

    void expectSprite(const XmlElement& element, const char* attribute) const {
        const std::string name = element.text(attribute);
        // A numbered drawing will do as well: "smoke" is found as smoke.svg or as smoke_f0001.svg.
        if (!sprites.contains(name) && !sprites.contains(name + "_f0001"))
            element.fail(fmt::format("there is no drawing {}.svg in sprites/", name));
    }

    static void expectOneOf(const Names& known, const XmlElement& element, const char* attribute,
                            const char* otherwise = nullptr) {
        // Without otherwise the attribute has no default to fall back on. With it, a missing
        // attribute is checked as that default, which therefore has to be among the known values.
        const std::string value = otherwise ? element.text(attribute, otherwise) : element.text(attribute);
        if (std::ranges::find(known, value) == known.end())
            element.fail(fmt::format("expected {} in {}=\"{}\"", listed(known), attribute, value));
    }

    // References, so the path and the set have to outlive the page.
    const Path& file;
    const std::set<std::string>& sprites;
};

}  // namespace

void planEncyclopedia(Plan& plan) {
    const std::vector<Path> pages = filesBelow(plan.sourceDir / "Encyclopedia", {".xml"});
    std::set<std::string> sprites;
    // The stem drops folder and extension, so pages name a drawing without saying where in
    // sprites/ it lies.
    for (const Path& drawing : filesBelow(plan.sourceDir / "sprites", {".svg"})) sprites.insert(drawing.stem());
    std::string known;  // a page is wrong, too, once something that it names has gone
    for (const Path& page : pages) known += page.string() + '\n';
    // The set is sorted, so these lines don't depend on the order in which the files were found.
    // Every page gets the same recipe: adding or removing one drawing changes it for all of them.
    for (const std::string& sprite : sprites) known += sprite + '\n';
    // The task captures copies of the path and the set, because Page keeps only references and the
    // locals here end with this function. It has no outputs, as a page is only checked here.
    for (const Path& file : pages)
        plan.add({.name = "page " + file.lexically_relative(plan.sourceDir).string(),
                  .inputs = {file},
                  .outputs = {},
                  .recipe = known,
                  .run = [=] { Page(file, sprites).check(); }});
}

}  // namespace bake
