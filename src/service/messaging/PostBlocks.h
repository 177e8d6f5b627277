// The pieces of a post's body, in the order in which they are shown: rich texts, pictures and buttons. A new kind is a
// row of the variant; whoever shows posts then has to say what becomes of it (InboxPostSheet.cpp).
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

// Answers with what is known under a key: "rank" of the player, the "time" he has played.
using CustomValues = std::function<std::string(const std::string& key)>;

// Of a whole post, in bytes. Nobody writes more but to do harm, and the rest is left out.
constexpr size_t longestText = 100'000;

class RichTextBlock {
public:
    explicit RichTextBlock(std::string markup) : markup(std::move(markup)) {}

    // With a custom value in place of each {key}, as far as there is room. The marks: see engine/text.
    std::string MarkupText(const CustomValues& customValue, size_t mostBytes = longestText) const;

private:
    std::string markup;
};

struct ImageBlock {
    std::string Url;
    std::string clickUrl;  // that of the post's last button
};

struct ButtonBlock {
    std::string Url;
    std::string Label;
};

using RichInboxPostBlock = std::variant<RichTextBlock, ImageBlock, ButtonBlock>;

// Reads the HTML of a post. What it doesn't know keeps its text and loses its marks; HTML that nobody would write (more
// than 50 elements within each other) gives no blocks, and of endless posts the rest is left out, after a warning that
// names the post.
std::vector<RichInboxPostBlock> readBlocks(std::string_view html, std::string_view name);

// A colour as marks write it, "#ff8000"; one that isn't known comes back in lower case.
std::string ParseRGB(std::string_view color);
