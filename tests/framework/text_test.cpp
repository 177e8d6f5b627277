#include <gmock/gmock.h>

#include "engine/log/Log.h"
#include "engine/render/DrawList.h"
#include "framework/Stage.h"
#include "framework/screens/RVSpriteString.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/Utf8.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

constexpr Color white, red{1, 0, 0, 1};

class Text : public testing::Test {
protected:
    Text() : content(withFont()), stage(content->folder()) { RVBitmapFontLoader::loadSheet("bitmapFonts/", "font"); }

    RVSpriteString& write(std::string_view text, float lineWidth = 1e9f) {
        RVSpriteString& made = *stage.screen->createCustomObject<RVSpriteString>("text");
        made.lineWidth = lineWidth;
        made.setString(text, "font", white);
        return made;
    }
    static std::vector<std::string> linesOf(const RVSpriteString& text) {
        std::vector<std::string> lines;
        for (const auto& line : text.lines()) {
            lines.emplace_back();
            for (int index = 0; index < line->CharacterCount(); ++index)
                lines.back() += toUtf8(line->GetChar(index)->charData()->keyCode);
        }
        return lines;
    }
    static Color colorOf(const RVSpriteString& text, int letter = 0) {
        return text.lines()[0]->GetChar(letter)->meshRenderer()->mesh->colors()[0];
    }

    std::unique_ptr<TestContent> content;
    Stage stage;

private:
    static std::unique_ptr<TestContent> withFont() {
        auto made = std::make_unique<TestContent>();
        made->writeFont("font");
        return made;
    }
};

TEST_F(Text, BreaksIntoLines) {
    const struct {
        const char* text;
        float lineWidth;
        std::vector<std::string> lines;
    } cases[] = {
        {"abc", 1e9f, {"abc"}},
        {"\nab c", 1e9f, {"abc"}},
        {"a\n\nb", 1e9f, {"a", "", "b"}},
        {"aaaa bbbbbbbbbb", 100, {"aaaa", "bbbb", "bbbbbb"}},  // letters take 12 units, the space as much
        {"aa bb cc dd", 60, {"aabb", "ccdd"}},
        {"abcdefgh", 50, {"", "abcde", "fgh"}},
        {"a\U0001F600b", 1e9f, {"a\U0001F600b"}},
        {"aZb", 1e9f, {"ab"}},  // the font has no Z
    };
    const LogCapture log;
    for (const auto& [text, lineWidth, lines] : cases) EXPECT_EQ(linesOf(write(text, lineWidth)), lines) << text;
    EXPECT_THAT(log.texts(LogLevel::Error), ElementsAre("RVBitmapFontLoader > no sprite exists for keycode: 90"));
}

TEST_F(Text, LiesAboutItsPlace) {
    const auto place = [&](stringAlignment across, stringVerticalAlignment down) {
        RVSpriteString& text = *stage.screen->createCustomObject<RVSpriteString>("text");
        text.alignment = across;
        text.vertAlignment = down;
        text.setString("aaaa\nbb", "font", white);
        EXPECT_EQ(text.stringWidth(), 46.0f);
        EXPECT_EQ(text.ystack(), -21.0f);
        return std::array{text.borderLeft(), text.lines()[1]->borderLeft(), text.lines()[0]->y(), text.lines()[1]->y()};
    };
    EXPECT_THAT(place(stringAlignment::left, stringVerticalAlignment::top), ElementsAre(0, 0, 0, -21));
    EXPECT_THAT(place(stringAlignment::center, stringVerticalAlignment::center), ElementsAre(-23, -11, 10.5f, -10.5f));
    EXPECT_THAT(place(stringAlignment::right, stringVerticalAlignment::bottom), ElementsAre(-46, -22, 21, 0));
}

TEST_F(Text, LettersStandOnTheLineAndScaleWithIt) {
    RVSpriteString& text = write("a");
    const RVFontCharacterSprite& letter = *text.lines()[0]->GetChar(0);
    EXPECT_EQ(letter.borderLeft(), 0.0f);
    EXPECT_FLOAT_EQ(letter.borderTop(), 0.33f + 0.3f * 40 - 0.5f * 8);
    EXPECT_FLOAT_EQ(text.fieldHeight(), 16.0f);

    text.object().setLocalScale(2.0f);
    EXPECT_EQ(text.stringWidth(), 20.0f);
    text.setString("ab", "font", white);
    EXPECT_EQ(text.stringWidth(), 44.0f);
    EXPECT_EQ(text.lines()[0]->GetLast()->x(), 34.0f);
}

TEST_F(Text, ChangesOnlyWhenTheTextDoes) {
    RVSpriteString& text = write("abc");
    const Ref<RVSpriteStringLine> line = text.lines()[0];
    text.setString("abc", "font", red);
    EXPECT_TRUE(line);
    EXPECT_EQ(colorOf(text), white);
    text.setString("ab", "font", red);
    EXPECT_EQ(linesOf(text), std::vector<std::string>{"ab"});
    EXPECT_EQ(colorOf(text), red);
    text.clearString();
    EXPECT_FALSE(line);
    EXPECT_THAT(text.lines(), IsEmpty());
    EXPECT_EQ(text.w(), 0.0f);
}

// The letters of the old text serve the new one.
TEST_F(Text, LooksLikeANewOneAfterAnother) {
    const char* texts[] = {"aaaa bbbbbbbbbb", "ab", "b\n\nabab ab", "aZb", "bbbbbb aaaa aaa a"};
    const LogCapture noZ;
    RVSpriteString& changed = write("bab", 60.0f);
    for (const char* text : texts) {
        changed.setVisible(false);
        changed.setString(text, "font", white);
        const RVSpriteString& fresh = write(text, 60.0f);
        EXPECT_EQ(linesOf(changed), linesOf(fresh)) << text;
        EXPECT_EQ(changed.visible(), fresh.visible()) << text;
        EXPECT_EQ(changed.w(), fresh.w()) << text;
        EXPECT_EQ(changed.h(), fresh.h()) << text;
        const auto drawn = [](const RVSpriteString& shown) {
            return shown.object().getAllBelow<MeshRenderer>().size();
        };
        EXPECT_EQ(drawn(changed), drawn(fresh)) << text;
    }
}

TEST_F(Text, ColoursStayWithTheirText) {
    RVSpriteString &first = write("aab"), &second = write("ab");
    first.setColor(red);
    EXPECT_EQ(colorOf(first, 1), red);
    EXPECT_EQ(colorOf(second), white);

    RVMeshUtil::setRecursiveMeshColorOnAllObjectsIn(second.object(), {0, 1, 0, 0.5f});
    RVMeshUtil::multiplyMeshColorOnGameObject(first.lines()[0]->GetChar(0)->object(), {0.5f, 1, 1, 1});
    EXPECT_EQ(colorOf(first, 0), (Color{0.5f, 0, 0, 1}));
    EXPECT_EQ(colorOf(first, 1), red);
    EXPECT_EQ(colorOf(second), (Color{0, 1, 0, 0.5f}));
    EXPECT_EQ(colorOf(write("a")), white);
}

TEST_F(Text, APageIsDrawnInOneCall) {
    write(std::string(500, 'a'), 300).setColor(red);
    write(std::string(500, 'b'), 300);
    Drawables::instance().refresh();
    DrawList list;
    list.prepare({.eye = {0, 0, -1000}});
    EXPECT_THAT(list.batches(), SizeIs(1));
    EXPECT_THAT(list.triangles(), SizeIs(1000 * 6));
}

TEST_F(Text, ShowsNumbersWithinLimits) {
    RVSpriteString& text = write("");
    for (const auto& [value, shown] : {std::pair(12345.9f, "9999"), std::pair(-3.0f, "0"), std::pair(42.7f, "42")}) {
        text.SetDigitSequence(value, "font", white, 0, 9999);
        EXPECT_EQ(text.currentString(), shown);
    }
}

TEST_F(Text, AnUnknownFontShowsNothing) {
    const LogCapture log;
    RVSpriteString& text = *stage.screen->createCustomObject<RVSpriteString>("text");
    text.setString("a b", "no font", white);
    EXPECT_EQ(linesOf(text), std::vector<std::string>{""});
    EXPECT_TRUE(log.has("String height could not be obtained for the font: no font"));
    EXPECT_TRUE(log.has("RVBitmapFontLoader > no font exists named: no font"));
}

TEST_F(Text, FontsReportWhatTheyLack) {
    content->write("bitmapFonts/plain.xml",
                   "<font><common/><page file=\"font.png\"/><char id=\"97\" x=\"0\" y=\"0\" width=\"64\" height=\"32\" "
                   "xoffset=\"0\" yoffset=\"0\" xadvance=\"1\"/></font>");
    const LogCapture log;
    RVBitmapFontLoader::loadSheet("bitmapFonts/", "plain");
    EXPECT_EQ(RVBitmapFontLoader::GetLineHeight("plain"), -1.0f);
    EXPECT_EQ(RVBitmapFontLoader::getSpriteForKeycode('a', "plain")->getUVs(0)[3], Vec2(1, 0.5f));  // of 64 pixels
    EXPECT_THAT(log.messages(), IsEmpty());

    RVBitmapFontLoader::loadSheet("bitmapFonts/", "font");
    EXPECT_EQ(RVBitmapFontLoader::getSpriteForKeycode('a', "font")->getUVs(0)[3], Vec2(20 / 64.0f, 0.5f));
    RVBitmapFontLoader::loadSheet("bitmapFonts/", "nowhere");
    EXPECT_THAT(log.texts(LogLevel::Error),
                ElementsAre("duplicate font name > already loaded font called: font", "failed to find asset: nowhere"));
}

}  // namespace
