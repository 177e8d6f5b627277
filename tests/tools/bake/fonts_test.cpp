/*
 * Bakes a font from a one-line description and checks the sheet that comes out: the boxes of its
 * letters, their common baseline, their place on a label and the messages for faulty descriptions.
 * FontWorkshop has to write its sources before bakeKind runs the plan, and Sheet can read the
 * output after that. An empty string from bakeKind means success, so the tests assert it before
 * they open the sheet.
 */
#include <gmock/gmock.h>

#include "Sheet.h"

using namespace bake;
using testing::HasSubstr;

namespace {

constexpr char description[] =
    "<font file='truetype/clear-sans/ClearSans-Medium.ttf' package='fonts-clear-sans' size='20' lineHeight='24'/>";

struct FontWorkshop : Workshop {
    explicit FontWorkshop(const std::string& font) {
        write("fonts/characters.txt", "AHÅgjf|/W.\n…");
        write("fonts/licences/fonts-clear-sans.txt", "free");
        write("fonts/small.xml", font);
    }
};

struct Letter {
    int x, y, width, height, yOffset;
};

// A character that isn't listed gives a null node, and its values then fall back to -1000. Test
// the width first: if it isn't above 0, the other numbers mean nothing.
Letter letter(const Sheet& sheet, int code) {
    const pugi::xml_node node =
        sheet.list.child("font").child("chars").find_child_by_attribute("id", std::to_string(code).c_str());
    const auto value = [&](const char* name) { return node.attribute(name).as_int(-1000); };
    return {value("x"), value("y"), value("width"), value("height"), value("yoffset")};
}

TEST(Fonts, LettersAreWholeAndStandOnOneLine) {
    const FontWorkshop workshop(description);
    ASSERT_EQ(workshop.bakeKind(planFonts), "");
    const Sheet sheet(workshop.output() / "bitmapFonts/small");
    // The space and U+00A0 aren't in characters.txt, yet the sheet must have them, with a width
    // above 0 like the rest.
    for (const int code :
         std::initializer_list<int>{'A', 'H', 0xc5, 'g', 'j', 'f', '|', '/', 'W', '.', 0x2026, ' ', 0xa0}) {
        const Letter found = letter(sheet, code);
        ASSERT_GT(found.width, 0) << "U+" << std::hex << code;
        EXPECT_EQ(inkAround(sheet.texture, found.x, found.y, found.width, found.height), 0) << "U+" << std::hex << code;
    }
    // The ring on Å adds height at the top and must not move the bottom, while g has to reach
    // below the line.
    const auto bottom = [&](int code) { return letter(sheet, code).yOffset + letter(sheet, code).height; };
    EXPECT_EQ(bottom('A'), bottom('H'));
    EXPECT_EQ(bottom(0xc5), bottom('H'));
    EXPECT_GT(bottom('g'), bottom('H'));
}

// The layout puts a letter's top at 0.33 + 0.3 x line height - yoffset / 2 above the label's own height, everything but
// the first number in pixels.
TEST(Fonts, CapitalsAreCentredOnTheirLabel) {
    const FontWorkshop workshop(description);
    ASSERT_EQ(workshop.bakeKind(planFonts), "");
    const Sheet sheet(workshop.output() / "bitmapFonts/small");
    const int lineHeight = sheet.list.child("font").child("common").attribute("lineHeight").as_int();
    const Letter capital = letter(sheet, 'H');
    // The sheet has two pixels for each pixel of the label, 24 having become 48, hence the halves.
    // The top is therefore 14.73 - yOffset / 2, which must match half the letter's height on the
    // label.
    const double top = 0.33 + 0.3 * lineHeight - 0.5 * capital.yOffset;
    EXPECT_EQ(lineHeight, 48);
    EXPECT_NEAR(top - 0.5 * capital.height / 2, 0, 0.5);
}

TEST(Fonts, MistakesSayWhatIsMissing) {
    const std::string start = "<font file='truetype/clear-sans/ClearSans-Medium.ttf' lineHeight='24' ";
    const std::pair<std::string, std::string> cases[] = {
        {"<font file='none.ttf' package='fonts-none' size='9' lineHeight='9'/>",
         "small.xml: /usr/share/fonts/none.ttf is not installed; it comes with the package fonts-none"},
        {start + "size='20' package='fonts-other'/>", "licences/fonts-other.txt: expected the font's licence"},
        {start + "size='20' package='fonts-clear-sans' extraCharacters='漢'/>", "no character U+6F22"},
        {"\n" + start + "size='0' package='fonts-clear-sans'/>", "small.xml:2: expected a size"},
    };
    for (const auto& [font, message] : cases) EXPECT_THAT(FontWorkshop(font).bakeKind(planFonts), HasSubstr(message));
}

}  // namespace
