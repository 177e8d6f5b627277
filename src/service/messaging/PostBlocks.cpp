/*
 * Turns the HTML of a post into text, picture and button blocks, and later fills custom values
 * into the texts. Travel first rewrites our own marks as an HTML element so that they survive
 * libxml2's parser, and marksOf turns them back. Once isNestedTooDeep has let the tree pass,
 * Cutter walks it with a stack of the open elements' marks, from which each text block is opened
 * and closed. The blocks hold copies of their strings and so outlive the parsed document.
 */
#include "service/messaging/PostBlocks.h"

#include <algorithm>
#include <array>
#include <fmt/format.h>
#include <libxml/HTMLparser.h>
#include <map>
#include <memory>
#include <optional>
#include <ranges>
#include <utility>

#include "engine/log/Log.h"
#include "engine/resources/LowerCase.h"
#include "engine/resources/Xml.h"
#include "framework/tools/Utf8.h"

namespace {

constexpr int deepestElement = 50;  // in each other
constexpr size_t mostBlocks = 100, longestLabel = 200;

// Marks of our texts that HTML knows as well, under the same name.
constexpr auto sharedMarks = std::to_array<std::string_view>(
    {"i", "b", "lowercase", "uppercase", "smallcaps", "br", "nobr", "page", "mark", "s", "u", "sup", "sub"});
// Marks that posts may write as our texts do, such as <size=150%>. For HTML this is no element, so it travels as one.
constexpr auto ownMarks = std::to_array<std::string_view>({"align", "color", "alpha", "cspace", "font", "indent",
                                                           "line-height", "link", "margin", "mark", "mspace", "pos",
                                                           "size", "space", "sprite", "style", "voffset", "width"});
constexpr std::string_view ownMark = "own-mark";

constexpr auto namedColors = std::to_array<std::pair<std::string_view, std::string_view>>({
    {"aqua", "#00ffff"},   {"black", "#000000"},    {"blue", "#0000ff"},    {"brown", "#a52a2a"},
    {"cyan", "#00ffff"},   {"darkblue", "#00008b"}, {"fuchsia", "#ff00ff"}, {"gold", "#ffd700"},
    {"gray", "#808080"},   {"green", "#008000"},    {"grey", "#808080"},    {"lightblue", "#add8e6"},
    {"lime", "#00ff00"},   {"magenta", "#ff00ff"},  {"maroon", "#800000"},  {"navy", "#000080"},
    {"olive", "#808000"},  {"orange", "#ffa500"},   {"pink", "#ffc0cb"},    {"purple", "#800080"},
    {"red", "#ff0000"},    {"silver", "#c0c0c0"},   {"teal", "#008080"},    {"white", "#ffffff"},
    {"yellow", "#ffff00"},
});

bool isBlank(std::string_view text) { return text.find_first_not_of(" \t\r\n") == text.npos; }

// ---- our own marks, made fit for HTML and back

std::string quoted(std::string_view text) {
    // The text goes between double quotes in an attribute, where a quote of its own would end the
    // value early. The parser turns the entity back into the quote.
    std::string safe;
    for (const char letter : text)
        if (letter == '"')
            safe += "&quot;";
        else
            safe += letter;
    return safe;
}

// Copies HTML into result and swaps our own marks on the way: <size=150%> goes out as <own-mark
// is="size=150%">, and its </size> as </own-mark>. The constructor does all the work.
class Travel {
public:
    explicit Travel(std::string_view html) : rest(html) {
        while (!rest.empty()) {
            const size_t plain = std::min(rest.find('<'), rest.size());
            take(plain, rest.substr(0, plain));
            if (!rest.empty() && !takeMark()) take(1, "<");
        }
    }

    std::string result;

private:
    void take(size_t length, std::string_view instead) {
        result += instead;
        rest.remove_prefix(length);
    }

    // One that starts here, as <size=150%> or as </size>.
    bool takeMark() {
        const bool isEnd = rest.starts_with("</");
        const size_t start = isEnd ? 2 : 1;
        constexpr std::string_view letters = "abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ-";
        const size_t nameEnd = std::min(rest.find_first_not_of(letters, start), rest.size());
        const std::string name = lowerCase(rest.substr(start, nameEnd - start));
        // This also makes sure that rest[nameEnd] exists below.
        if (nameEnd == rest.size() || std::ranges::find(ownMarks, name) == ownMarks.end()) return false;

        // HTML has a font element too, so an end mark alone doesn't tell whose it is. Each start
        // pushes whether it was ours, and each end pops the latest: in <font=a><font
        // color=red></font></font> the first end pops false and stays HTML's, the second pops true
        // and becomes ours.
        std::vector<bool>& isOurs = open[name];
        if (isEnd) {
            if (isOurs.empty() || rest[nameEnd] != '>') return false;
            const bool wasOurs = isOurs.back();
            isOurs.pop_back();
            if (wasOurs) take(nameEnd + 1, fmt::format("</{}>", ownMark));
            return wasOurs;
        }
        // Only a name with "=" right behind it is ours. In <size=150%> the name ends at 5 and the
        // ">" is at 10, so "size" and "=150%" make up the attribute and 11 characters are taken.
        const size_t end = rest[nameEnd] == '=' && hasEnds ? rest.find('>', nameEnd) : rest.npos;
        hasEnds &= rest[nameEnd] != '=' || end != rest.npos;  // else each further mark would look for one in vain
        isOurs.push_back(end != rest.npos);
        if (end != rest.npos)
            take(end + 1, fmt::format("<{} is=\"{}{}\">", ownMark, name, quoted(rest.substr(nameEnd, end - nameEnd))));
        return end != rest.npos;
    }

    std::string_view rest;
    std::map<std::string, std::vector<bool>> open;  // by name: whether it is one of ours or HTML's own
    bool hasEnds = true;
};

// ---- reading

using Document = std::unique_ptr<xmlDoc, decltype(&xmlFreeDoc)>;

std::string_view nameOf(const xmlNode& node) { return reinterpret_cast<const char*>(node.name); }
std::string_view textOf(const xmlNode& node) { return node.content ? reinterpret_cast<const char*>(node.content) : ""; }

// None means that the attribute is missing; an empty one gives an empty string. xmlGetProp hands
// over a copy, which has to be freed here.
std::optional<std::string> attribute(const xmlNode& element, const char* name) {
    xmlChar* value = xmlGetProp(&element, reinterpret_cast<const xmlChar*>(name));
    if (!value) return std::nullopt;
    std::string text = reinterpret_cast<const char*>(value);
    xmlFree(value);
    return text;
}

// Visits all that lies below a node, in the order of the text, however deep: enter says whether to go in.
template <class Enter, class Leave>
void walk(const xmlNode& top, const Enter& enter, const Leave& leave) {
    // Follows the nodes' links instead of calling itself, so deep nesting takes no stack. Each
    // node that was shown to enter is left exactly once, even if enter refused it; the callers'
    // depth counts and stacks rely on that. The top itself is neither entered nor left.
    const xmlNode* node = top.children;
    while (node) {
        if (enter(*node) && node->children) {
            node = node->children;
            continue;
        }
        leave(*node);
        while (!node->next) {
            node = node->parent;
            if (node == &top) return;
            leave(*node);
        }
        node = node->next;
    }
}

std::string innerText(const xmlNode& node) {
    if (node.type == XML_TEXT_NODE) return std::string(textOf(node));
    std::string text;
    const auto add = [&](const xmlNode& inner) {
        if (inner.type == XML_TEXT_NODE) text += textOf(inner);
        return true;
    };
    walk(node, add, [](const xmlNode&) {});
    return text;
}

const xmlNode* bodyOf(const xmlDoc& document) {
    const xmlNode* root = xmlDocGetRootElement(&document);
    for (const xmlNode* child = root ? root->children : nullptr; child; child = child->next)
        if (child->type == XML_ELEMENT_NODE && nameOf(*child) == "body") return child;
    // A document without a body element is read from its root; one without a root gives null.
    return root;
}

// ---- marks

struct Marks {
    std::string before, after;

    void wrap(std::string_view name, std::string_view value) {
        // The newest mark goes outside the earlier ones: color, then align, gives
        // <align=center><color=#ff0000> before and </color></align> after, so the pairs nest.
        before = fmt::format("<{}={}>{}", name, value, before);
        after += fmt::format("</{}>", name);
    }
};

using Style = std::vector<std::pair<std::string, std::string>>;

Style styleOf(const xmlNode& element) {
    Style style;
    const std::string written = attribute(element, "style").value_or("");
    for (std::string_view rest = written; !rest.empty();) {
        const std::string_view declaration = takeUpTo(';', rest);
        if (declaration.empty()) continue;
        std::string_view value = declaration;
        const std::string name = lowerCase(takeUpTo(':', value));
        if (name.size() == declaration.size() || value.find(':') != value.npos) {
            logWarning("[QVX+] Incorrect text styling: {} OF <{} style=\"{}\">", declaration, nameOf(element), written);
            continue;
        }
        std::string lower = lowerCase(takeUpTo('\0', value));
        if (name == "color") lower = ParseRGB(lower);
        // The last declaration of a property wins and moves to the end: color:red;color:blue
        // leaves one entry, #0000ff. The order counts, as marksOf wraps the text in it.
        std::erase_if(style, [&](const auto& earlier) { return earlier.first == name; });
        style.emplace_back(name, std::move(lower));
    }
    return style;
}

Marks marksOf(const xmlNode& element) {
    const std::string_view name = nameOf(element);
    if (name == "br") return {"<br>", ""};
    if (name == ownMark) {
        const std::string inside = attribute(element, "is").value_or("");
        // From size=150% come <size=150%> and </size>: the end mark takes only what stands before
        // the "=".
        return {fmt::format("<{}>", inside), fmt::format("</{}>", inside.substr(0, inside.find('=')))};
    }
    if (std::ranges::find(sharedMarks, name) != sharedMarks.end() || name.starts_with("noparse") ||
        name.starts_with("sprite"))
        return {fmt::format("<{}>", name), fmt::format("</{}>", name)};
    if (name == "strong") return {"<b>", "</b>"};
    if (name == "em") return {"<i>", "</i>"};
    if (name == "li") return {"* ", ""};
    if (name == "h1") return {"<size=200%>", "</size>"};
    if (name == "h2") return {"<size=160%>", "</size>"};
    if (name == "h3") return {"<size=130%>", "</size>"};

    Marks marks;
    if (name == "font") {
        if (const auto color = attribute(element, "color")) marks.wrap("color", ParseRGB(*color));
    } else if (name == "p" || name == "span") {
        for (const auto& [property, value] : styleOf(element))
            if (property == "color")
                marks.wrap("color", value);
            else if (property == "text-align" && name == "p")
                marks.wrap("align", value);
        if (name == "p") marks.after += "\n";
    }
    // For an element that no case knows both strings are empty, so its text stays and its mark is
    // lost.
    return marks;
}

// ---- blocks

// Cuts a body at its pictures and buttons. What stands around a cut is closed before it and opened again behind it.
class Cutter {
public:
    explicit Cutter(const xmlNode& body) {
        walk(
            body, [this](const xmlNode& node) { return enter(node); }, [this](const xmlNode& node) { leave(node); });
        // Each element has been left by now, so around is empty; this only stores a text that runs
        // to the end of the body.
        endText();
        // Only now is the last button known, so pictures that stand before it get its link as
        // well. Without a button, clickUrl stays empty.
        for (RichInboxPostBlock& block : blocks)
            if (ImageBlock* image = std::get_if<ImageBlock>(&block)) image->clickUrl = lastLink;
    }

    std::vector<RichInboxPostBlock> blocks;
    bool isCut = false;  // there was no room for more

private:
    // Each element has to push exactly one entry to around, even where this returns false, since
    // leave pops one for each.
    bool enter(const xmlNode& node) {
        const bool isElement = node.type == XML_ELEMENT_NODE;
        if (!isElement && node.type != XML_TEXT_NODE) return false;  // comments, scripts
        isCut = isCut || blocks.size() >= mostBlocks || room() == 0;
        if (isCut) {
            if (isElement) around.emplace_back();
            return false;
        }
        const std::string_view name = isElement ? nameOf(node) : "";
        if (name == "img" || name == "a") {
            // The text so far must be stored first to keep the blocks in order. Nothing below the
            // element is visited: of a link with a picture inside, only the words remain, as the
            // label.
            endText();
            around.emplace_back();
            name == "a" ? addButton(node) : addImage(node);
            return false;
        }
        // White space alone starts no text, so line breaks between two pictures make no block.
        // This must come before the push: startText writes the marks of everything in around, and
        // this element's own are added below.
        if (!text && !isBlank(innerText(node))) startText();
        if (isElement) around.push_back(marksOf(node));
        if (text) *text += isElement ? std::string_view(around.back().before) : wholeCharacters(textOf(node), room());
        return true;
    }

    void leave(const xmlNode& node) {
        if (node.type != XML_ELEMENT_NODE) return;
        // Without an open text there is nothing to close: either none was begun within this
        // element, or endText has already written its end marks.
        if (text) *text += around.back().after;
        around.pop_back();
    }

    size_t room() const {
        // Marks count too but are added without asking for room, so taken can pass the limit: at
        // 99,998 bytes a </b> makes it 100,002. The comparison keeps the unsigned subtraction from
        // wrapping around.
        const size_t taken = finished + (text ? text->size() : 0);
        return taken < longestText ? longestText - taken : 0;
    }

    void startText() {
        text.emplace();
        // Opens from the outermost element inwards, and endText closes in reverse:
        // <b>one<img>two</b> gives <b>one</b>, the picture, and <b>two</b>.
        for (const Marks& marks : around) *text += marks.before;
    }

    void endText() {
        if (!text) return;
        for (const Marks& marks : around | std::views::reverse) *text += marks.after;
        finished += text->size();
        blocks.emplace_back(RichTextBlock(std::move(*text)));
        text.reset();
    }

    void addImage(const xmlNode& node) {
        const std::optional<std::string> source = attribute(node, "src");
        if (!source) logWarning("[QVX+] Image URL not set.");
        blocks.emplace_back(ImageBlock{.Url = source.value_or("")});
    }

    void addButton(const xmlNode& node) {
        lastLink = attribute(node, "href").value_or("");
        if (lastLink.empty()) logWarning("[QVX+] Button URL not set.");
        blocks.emplace_back(
            ButtonBlock{.Url = lastLink, .Label = std::string(wholeCharacters(innerText(node), longestLabel))});
    }

    std::vector<Marks> around;        // of the elements that are open here
    std::optional<std::string> text;  // of the block that is being written
    size_t finished = 0;              // bytes of those before it
    std::string lastLink;
};

// Counts the levels below the body, with text nodes as levels of their own. Once a node at level
// 51 is found, enter refuses all others, so the walk goes no deeper.
bool isNestedTooDeep(const xmlNode& body) {
    int depth = 0, deepest = 0;
    const auto enter = [&](const xmlNode&) {
        deepest = std::max(deepest, ++depth);
        return deepest <= deepestElement;
    };
    walk(body, enter, [&](const xmlNode&) { --depth; });
    return deepest > deepestElement;
}

// ---- colours

// The number of up to three digits at the front, from 0 to 255.
std::optional<int> takeColorPart(std::string_view& text) {
    // No digits, or more than three, are refused and leave the text as it was; 300 is taken and
    // becomes 255.
    const size_t digits = std::min(text.find_first_not_of("0123456789"), text.size());
    if (digits < 1 || digits > 3) return std::nullopt;
    const int value = parseInt(text.substr(0, digits)).value_or(0);
    text.remove_prefix(digits);
    return std::min(value, 255);
}

// "rgb(255, 128,0)", as styles write it.
std::optional<std::string> threeNumbers(std::string_view text) {
    // The text begins behind "rgb(". White space may stand only after a comma. 255, 128 and 0
    // become ff, 80 and 00, which makes #ff8000.
    std::array<int, 3> parts{};
    for (size_t index = 0; index < parts.size(); ++index) {
        const std::optional<int> part = takeColorPart(text);
        const char end = index == 2 ? ')' : ',';
        if (!part || !text.starts_with(end)) return std::nullopt;
        text.remove_prefix(1);
        if (index < 2) text.remove_prefix(std::min(text.find_first_not_of(" \t\r\n"), text.size()));
        parts[index] = *part;
    }
    return fmt::format("#{:02x}{:02x}{:02x}", parts[0], parts[1], parts[2]);
}

}  // namespace

// Tries each "rgb(" in the text until one can be read, then the names, then the hexadecimal forms.
std::string ParseRGB(std::string_view color) {
    constexpr std::string_view start = "rgb(";
    for (size_t at = color.find(start); at != color.npos; at = color.find(start, at + 1))
        if (const auto found = threeNumbers(color.substr(at + start.size()))) return *found;

    const std::string lower = lowerCase(color);
    const auto named = std::ranges::find(namedColors, lower, &std::pair<std::string_view, std::string_view>::first);
    if (named != namedColors.end()) return std::string(named->second);
    const bool isHex = lower.starts_with('#') && lower.find_first_not_of("0123456789abcdef", 1) == lower.npos;
    constexpr size_t shortForm = 4, longForm = 7, withAlpha = 9;
    // #f80 doubles each digit to #ff8800. In the nine-character form the last two digits are the
    // alpha and are dropped: #ff8000cc gives #ff8000.
    if (isHex && lower.size() == shortForm) return fmt::format("#{0}{0}{1}{1}{2}{2}", lower[1], lower[2], lower[3]);
    if (isHex && lower.size() == withAlpha) return lower.substr(0, longForm);
    return lower;
}

std::vector<RichInboxPostBlock> readBlocks(std::string_view html, std::string_view name) {
    if (isBlank(html)) return {};
    // Without a body around it, the parser would put a paragraph around a text's beginning.
    const bool isWhole = html.find("<body") != html.npos || html.find("<html") != html.npos;
    const std::string readable = (isWhole ? "" : "<body>") + Travel(html).result;
    constexpr int options = HTML_PARSE_RECOVER | HTML_PARSE_NOERROR | HTML_PARSE_NOWARNING | HTML_PARSE_NONET;
    // The body and all nodes below it belong to this document, so it has to live until Cutter is
    // done.
    const Document document(
        htmlReadMemory(readable.data(), static_cast<int>(readable.size()), nullptr, "UTF-8", options), xmlFreeDoc);
    const xmlNode* body = document ? bodyOf(*document) : nullptr;
    // Until a text is open, Cutter reads the inner text anew at each level; the limit on depth
    // bounds that work too.
    if (!body || isNestedTooDeep(*body)) {
        logWarning("[QVX+] HTML parsing problem: {} message={}", name,
                   body ? "elements are nested too deep" : "this is no HTML");
        return {};
    }
    Cutter cutter(*body);
    if (cutter.isCut) logWarning("[QVX+] This post is too long, and ends before its end: {}", name);
    return std::move(cutter.blocks);
}

std::string RichTextBlock::MarkupText(const CustomValues& customValue, size_t mostBytes) const {
    constexpr int mostValues = 50;  // more are left empty: each costs a look into all that is stored
    int values = 0;
    std::string filled;
    std::string_view rest = markup;
    // A text of exactly mostBytes goes another round if something is left, so only one that really
    // grows longer is cut.
    while (!rest.empty() && filled.size() <= mostBytes) {
        // In "Hi {name}!" start is 3 and end is 8: "Hi " is copied, the key is "name", and "!" is
        // left for the next round. A "{" that is never closed is copied with all that follows it.
        const size_t start = std::min(rest.find('{'), rest.size()), end = rest.find('}', start);
        filled += rest.substr(0, end == rest.npos ? end : start);
        if (end == rest.npos) break;
        const std::string key(rest.substr(start + 1, end - start - 1));
        // Empty braces stay as they are. Without a customValue, each {key} just disappears. What
        // customValue returns is not searched for braces again.
        if (key.empty())
            filled += "{}";
        else if (customValue && ++values <= mostValues)
            filled += customValue(key);
        rest.remove_prefix(end + 1);
    }
    if (filled.size() <= mostBytes) return filled;
    logWarning("[QVX+] This post is too long once it is filled in, and ends before its end");
    return std::string(wholeCharacters(filled, mostBytes));
}
