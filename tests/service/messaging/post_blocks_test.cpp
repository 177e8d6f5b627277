/*
 * Turns the HTML of posts into blocks of text, images and buttons, and the text into markup, and
 * compares both with written-out results. blocksOf describes all blocks of a body as lines, while
 * markupOf is for bodies that make a single text. Placeholders are filled only when MarkupText is
 * called, with a function that the caller gives. The last tests feed in absurdly deep or long
 * input, which has to end quickly and within limits.
 */
#include <gmock/gmock.h>

#include "engine/log/Log.h"
#include "service/messaging/PostBlocks.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

// Placeholders become empty texts with this.
const CustomValues nothingKnown = [](const std::string&) { return ""; };

// One overload per kind of block. std::visit below picks among them, so a new kind doesn't compile
// until it is described here.
std::string describe(const RichTextBlock& text) { return "text: " + text.MarkupText(nothingKnown); }
std::string describe(const ImageBlock& image) { return "image: " + image.Url + " > " + image.clickUrl; }
std::string describe(const ButtonBlock& button) { return "button: " + button.Label + " > " + button.Url; }

std::vector<std::string> blocksOf(std::string_view html) {
    std::vector<std::string> described;
    for (const RichInboxPostBlock& block : readBlocks(html, "a test"))
        described.push_back(std::visit([](const auto& shown) { return describe(shown); }, block));
    return described;
}

// Bodies that give no block or several return a text that matches no expected markup. If the only
// block isn't text, std::get throws.
std::string markupOf(std::string_view html) {
    const auto blocks = readBlocks(html, "a test");
    return blocks.size() == 1 ? std::get<RichTextBlock>(blocks.front()).MarkupText(nothingKnown) : "not one block";
}

TEST(PostBlocks, FollowTheOrderOfTheBody) {
    // An image takes the address of the link that follows it, and the link still becomes a button
    // of its own. &amp; in an address is decoded to &.
    EXPECT_THAT(blocksOf("<p>One</p><img src='a.png'><p>Two</p><a href='https://x.y/?a=1&amp;b=2'>Go</a>"),
                ElementsAre("text: One\n", "image: a.png > https://x.y/?a=1&b=2", "text: Two\n",
                            "button: Go > https://x.y/?a=1&b=2"));
    EXPECT_THAT(blocksOf("<html><body><img src='a.png'>All <b>this</b> <i>is</i> one text</body></html>"),
                ElementsAre("image: a.png > ", "text: All <b>this</b> <i>is</i> one text"));
    // The link before an image doesn't count: the image gets 2 and not 1.
    EXPECT_THAT(blocksOf("<a href='1'>First</a><img src='a.png'><a href='2'>Second</a>"),
                ElementsAre("button: First > 1", "image: a.png > 2", "button: Second > 2"));
    EXPECT_THAT(blocksOf(""), IsEmpty());
    // Blanks, empty paragraphs and comments don't make a block.
    EXPECT_THAT(blocksOf(" \n <p> </p> <!-- nothing --> "), IsEmpty());
}

TEST(PostBlocks, WhatStandsAroundAButtonHoldsBeforeAndBehindIt) {
    // A button splits the text in two. Marks open at that point are closed before it and opened
    // again behind it, so each block is complete in itself: colour and bold both come back for "
    // or".
    EXPECT_THAT(blocksOf("<p style='color: red'>Press <b>now <a href='x'>here</a> or</b> never</p>"),
                ElementsAre("text: <color=#ff0000>Press <b>now </b></color>\n", "button: here > x",
                            "text: <color=#ff0000><b> or</b> never</color>\n"));
}

TEST(PostBlocks, HtmlBecomesMarkup) {
    // Of several colours in one style the last wins. Unknown tags vanish but their text stays,
    // whereas scripts and styles go with their contents. A paragraph ends with a line break, a
    // heading doesn't. Marks of our own pass through with names in small letters, and one left
    // open is closed at the end. An equals sign right after font tells our mark from the HTML tag.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"<span style='color: rgb(0, 128, 255)'>Hi</span>", "<color=#0080ff>Hi</color>"},
        {"<p style='text-align: CENTER; color: red'>Hi</p>", "<color=#ff0000><align=center>Hi</align></color>\n"},
        {"<p style='color: red; color: blue;; margin: 0'>Hi</p>", "<color=#0000ff>Hi</color>\n"},
        {"<h2><strong>Big</strong></h2>", "<size=160%><b>Big</b></size>"},
        {"<ul><li>one</li><li>two</li></ul>", "* one* two"},
        {"<font color='#FFF'>a</font><font>b</font>", "<color=#ffffff>a</color>b"},
        {"<em>a</em><br/>b<br>c", "<i>a</i><br>b<br>c"},
        {"<blink>still <marquee>there</marquee></blink>", "still there"},
        {"<b>before <i>inside</i> after</b> outside", "<b>before <i>inside</i> after</b> outside"},
        {"a &lt; b &amp; c &eacute; שלום", "a < b & c é שלום"},
        {"text<script>alert(1)</script><style>p { color: red }</style>", "text"},
        // marks of our own texts
        {"<size=150%>Large</size> and <link=\"https://x.y/z?a=b\">linked</link>",
         "<size=150%>Large</size> and <link=\"https://x.y/z?a=b\">linked</link>"},
        {"<font color='red'>a<font=\"x\">b</font>c</font>", "<color=#ff0000>a<font=\"x\">b</font>c</color>"},
        {"<color=#123456>never closed", "<color=#123456>never closed</color>"},
        {"<SIZE=150%>Large</SIZE> <Color=red>red</color>", "<size=150%>Large</size> <color=red>red</color>"},
    };
    for (const auto& [html, markup] : cases) EXPECT_EQ(markupOf(html), markup) << html;
}

TEST(PostBlocks, ColoursAreReadInEveryForm) {
    // Parts above 255 are cut to it, short forms double their digits (f80 is ff8800), and a fourth
    // pair for opacity is dropped. A blank may follow a comma but not precede it. What can't be
    // read comes back unchanged, and an unfinished rgb( doesn't hide a complete one behind it.
    const std::pair<std::string_view, std::string_view> cases[] = {
        {"rgb(255,128,0)", "#ff8000"},
        {"rgb(300,0,0)", "#ff0000"},
        {"#FF0000", "#ff0000"},
        {"#1a2B3c80", "#1a2b3c"},
        {"#f80", "#ff8800"},
        {"Red", "#ff0000"},
        {"rgba(1,2,3,0.5)", "rgba(1,2,3,0.5)"},
        {"rgb(1 ,2,3)", "rgb(1 ,2,3)"},
        {"#12345", "#12345"},
        {"x rgb( rgb(1, 2, 3)", "#010203"},
    };
    for (const auto& [written, color] : cases) EXPECT_EQ(ParseRGB(written), color) << written;
}

TEST(PostBlocks, PlaceholdersShowWhatIsKnownOfThePlayer) {
    const RichTextBlock text("{rank} {name}, {} {unknown}{ {time");
    const CustomValues values = [](const std::string& key) {
        return key == "rank" ? "General" : key == "name" ? "{rank}" : "";
    };
    // A filled-in value isn't searched again, so the name's own {rank} stays. Empty braces and
    // unclosed ones are left as written, and an unknown key becomes nothing.
    EXPECT_EQ(text.MarkupText(values), "General {rank}, {} { {time");
}

TEST(PostBlocks, AbsurdHtmlIsRefusedAtOnce) {
    LogCapture log;
    std::string nested;
    // Nesting this deep would exhaust the stack of a reader that calls itself for each level. The
    // whole text is refused, not just its depth.
    for (int depth = 0; depth < 100000; ++depth) nested += "<div>";
    EXPECT_THAT(blocksOf(nested + "text"), IsEmpty());
    EXPECT_TRUE(log.has("HTML parsing problem: a test"));
    std::string marks;
    // None of these marks is closed. Looking for the end of each up to the end of the text would
    // take time that grows with the square of their number.
    for (int count = 0; count < 300000; ++count) marks += "<size=";
    readBlocks(marks, "a test");  // doesn't take for ever
}

TEST(PostBlocks, OfEndlessPostsTheRestIsLeftOut) {
    LogCapture log;
    std::string pieces, text;
    for (int count = 0; count < 5000; ++count) pieces += "<img src='a.png'>x";
    // There are 10000 pieces here, an image and a text in turn; only the first hundred or so are
    // kept.
    EXPECT_LT(readBlocks(pieces, "a test").size(), 110u);
    EXPECT_TRUE(log.has("too long"));
    for (int count = 0; count < 50000; ++count) text += "<b>שלום</b> ";
    // Each round is 16 bytes, as these letters take two each, so the text has 800000. The spare 10
    // leave room for closing a mark after the cut.
    EXPECT_LT(markupOf(text).size(), longestText + 10);

    // Otherwise the message from above would satisfy the check at the end.
    log.clear();
    const RichTextBlock filled("{a} and {a} and {a}");
    // The first value alone reaches the limit, so the filled text is cut to exactly that length,
    // whatever follows.
    EXPECT_EQ(filled.MarkupText([](const std::string&) { return std::string(longestText, 'x'); }).size(), longestText);
    EXPECT_TRUE(log.has("too long"));
}

}  // namespace
