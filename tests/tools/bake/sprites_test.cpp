/*
 * Bakes small SVG drawings into sprite sheets and compares the textures with what was drawn. svg()
 * builds the sources, a Workshop bakes them, and Sheet opens the texture together with its list of
 * sprites. shown() then puts a sprite back into its full frame, so that trimmed and untrimmed ones
 * can be compared pixel by pixel with the drawing. The other tests look at the pixels around
 * sprites, at effects that share a texture and at the messages for faulty sources.
 */
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "Sheet.h"
#include "bake/Drawing.h"

using namespace bake;
using testing::HasSubstr;

namespace {

std::string svg(int width, int height, const std::string& shapes) {
    return fmt::format("<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"{}\" height=\"{}\">\n{}\n</svg>\n", width,
                       height, shapes);
}

// The whole frame of a sprite as the game shows it: a quad around the origin, by the game's own whole-number rule.
Picture shown(const Sheet& sheet, const std::string& name, int width, int height, int pixelsPerUnit) {
    const pugi::xml_node sprite = sheet.list.child("TextureAtlas").find_child_by_attribute("name", name.c_str());
    const auto value = [&](const char* attribute) { return sprite.attribute(attribute).as_int(); };
    const int w = value("width"), h = value("height"), frameWidth = value("frameWidth");
    // Without a frameWidth the sprite fills its frame and needs no offset. Otherwise this is the
    // way from the middle of the frame to the middle of the part that was kept. w / 2 drops the
    // half of an odd width on purpose, as the game does.
    const double offsetX = frameWidth ? std::abs(value("frameX")) + w / 2 - frameWidth * 0.5 : 0;
    const double offsetY = frameWidth ? std::abs(value("frameY")) + h / 2 - value("frameHeight") * 0.5 : 0;
    const double left = -w * 0.5 + offsetX + width * pixelsPerUnit * 0.5;
    const double top = -(h * 0.5 - offsetY) + height * pixelsPerUnit * 0.5;
    // An odd width with a frame would fail here: 31 wide in a frame of 31 gives 15 - 15.5 = -0.5,
    // so the sprite would lie between two pixels and be blurred.
    EXPECT_EQ(left, std::floor(left)) << "shifted by a part of a pixel";
    EXPECT_EQ(top, std::floor(top)) << "shifted by a part of a pixel";
    // The first cut takes the sprite out of the texture, the second widens it to the whole frame.
    // A sprite that starts 3 pixels into its frame is cut from -3, beyond its own edge.
    return sheet.texture.cut(value("x"), value("y"), w, h)
        .cut(static_cast<int>(-left), static_cast<int>(-top), width * pixelsPerUnit, height * pixelsPerUnit);
}

// Compares alpha alone, because clear pixels may carry a colour to help filtering. The right
// picture must be at least as large as the left.
int differingPixels(const Picture& left, const Picture& right) {
    int count = 0;
    for (int y = 0; y < left.height(); ++y)
        for (int x = 0; x < left.width(); ++x) count += left.at(x, y).alpha != right.at(x, y).alpha;
    return count;
}

TEST(Sprites, AreShownExactlyWhereTheyWereDrawn) {
    // Sizes and positions mix odd and even, since the halves in shown() behave differently for
    // them. The last drawing has no shape at all and must still come back as a clear frame of its
    // full size.
    const struct {
        std::string name;
        int width, height;
        std::string shapes;
    } drawings[] = {
        {"full", 30, 20, "<rect width='30' height='20'/>"},
        {"corner", 33, 47, "<rect width='5' height='5'/>"},
        {"farCorner", 33, 47, "<rect x='28' y='42' width='5' height='5'/>"},
        {"middle", 64, 64, "<circle cx='31.3' cy='40' r='7.7'/>"},
        {"oddAndFull", 31, 7, "<rect width='31' height='7'/>"},
        {"tall", 31, 60, "<rect y='20' width='31' height='11'/>"},
        {"empty", 16, 16, ""},
    };
    for (const std::string trim : {"no", "yes"}) {
        const Workshop workshop;
        workshop.write("sprites/fx/sheet.xml", "<sheet trim='" + trim + "'/>");
        for (const auto& drawing : drawings)
            workshop.write("sprites/fx/" + drawing.name + ".svg", svg(drawing.width, drawing.height, drawing.shapes));
        ASSERT_EQ(workshop.bakeKind(planSprites), "");

        for (const int pixelsPerUnit : {1, 2}) {
            const Sheet sheet(workshop.output() / "spritesheets" / (pixelsPerUnit == 2 ? "fx@2x" : "fx"));
            // Proves that trimming took place, which the comparison below couldn't tell. The
            // circle reaches from 23.6 to 39, so it touches 16 columns at one pixel a unit; the 18
            // expected leave room for two more.
            const int middle =
                sheet.list.child("TextureAtlas").find_child_by_attribute("name", "middle").attribute("width").as_int();
            EXPECT_EQ(middle, (trim == "yes" ? 18 : 64) * pixelsPerUnit);
            for (const auto& [name, width, height, shapes] : drawings) {
                // Draws the source directly at the same scale, without going through a sheet, to
                // have something independent to compare with.
                const Picture drawn =
                    Drawing(workshop.sources() / "sprites/fx" / (name + ".svg")).picture(pixelsPerUnit);
                EXPECT_EQ(differingPixels(drawn, shown(sheet, name, width, height, pixelsPerUnit)), 0)
                    << name << ", trim " << trim << ", " << pixelsPerUnit << " pixels a unit";
            }
        }
    }
}

TEST(Sprites, FilteringMixesInNeitherNeighboursNorBlack) {
    const Workshop workshop;
    for (const std::string colour : {"red", "lime", "blue", "white"})
        workshop.write("sprites/ui/" + colour + ".svg",
                       svg(9, 9, "<rect width='9' height='9' fill='" + colour + "'/>"));
    workshop.write("sprites/ui/star.svg", svg(20, 20, "<circle cx='10' cy='10' r='5' fill='white'/>"));
    ASSERT_EQ(workshop.bakeKind(planSprites), "");

    const Sheet sheet(workshop.output() / "spritesheets/ui");
    for (const pugi::xml_node& sprite : sheet.list.child("TextureAtlas")) {
        const int x = sprite.attribute("x").as_int(), y = sprite.attribute("y").as_int();
        if (sprite.attribute("name").value() == std::string("star")) {
            // The circle begins at y = 5, so row 3 is clear. Its colour must still be white:
            // filtering mixes clear pixels with their neighbours, and black ones would leave a
            // dark rim.
            EXPECT_EQ(sheet.texture.at(x + 10, y + 3), (Pixel{255, 255, 255, 0})) << "a clear pixel above the circle";
            continue;
        }
        const Pixel colour = sheet.texture.at(x, y);
        // Covers the 9 x 9 square and two pixels beyond each side, from -2 to 10. These must
        // repeat the square's colour, so that filtering at the edge doesn't pick up the sprite
        // next to it.
        for (int row = -2; row < 11; ++row)
            for (int column = -2; column < 11; ++column)
                EXPECT_EQ(sheet.texture.at(x + column, y + row), colour) << sprite.attribute("name").value();
    }
}

TEST(Sprites, EffectsOfSeveralFoldersShareATexture) {
    const Workshop workshop;
    workshop.write("sprites/flashes/sheet.xml", "<sheet effects='light'/>");
    workshop.write("sprites/flashes/flash.svg", svg(8, 8, "<rect width='8' height='8' fill='red' opacity='.6'/>"));
    workshop.write("sprites/smoke/sheet.xml", "<sheet effects='cover'/>");
    workshop.write("sprites/smoke/puff.svg", svg(8, 8, "<rect width='8' height='8' fill='white' opacity='.6'/>"));
    ASSERT_EQ(workshop.bakeKind(planSprites), "");

    // Folders with effects go into this common sheet instead of one named after each folder.
    const Sheet sheet(workshop.output() / "spritesheets/gp_fx");
    // Colours here are multiplied by the opacity: 0.6 x 255 = 153. Light keeps an alpha of 0 and
    // so adds to what is behind it, while the white puff keeps 153 and covers it in part.
    EXPECT_EQ(shown(sheet, "flash", 8, 8, 1).at(4, 4), (Pixel{153, 0, 0, 0})) << "it covers nothing";
    EXPECT_EQ(shown(sheet, "puff", 8, 8, 1).at(4, 4), (Pixel{153, 153, 153, 153}));
    EXPECT_FALSE(std::filesystem::exists(workshop.output() / "spritesheets/flashes.png"));
}

TEST(Sprites, MistakesNameTheFileAndTheLine) {
    const std::string fine = svg(4, 4, "");
    // Each case is a list of files, as some mistakes need two: frames with a gap in their numbers,
    // or a sprite whose name starts like an animation. In the last case 2045 pixels would fit in
    // 2048 by themselves, but two more on each side make 2049.
    const struct {
        std::vector<std::pair<std::string, std::string>> files;
        std::string message;
    } cases[] = {
        {{{"a.svg", "<svg width='4'\nheight='4'>\n<g>\n</svg>"}}, "a.svg:4: "},
        {{{"a.svg", svg(4, 4, "\n<g><text>Hi</text></g>")}}, "a.svg:3: convert text to outlines"},
        {{{"a.svg", svg(4, 4, "<rect fill='url(#shine)'/>")}},
         "a.svg:2: nothing in this file has the id of \"#shine\""},
        {{{"a.svg", svg(4, 4, "<g id='b'/>\n<use xlink:href='#b'/>")}}, "a.svg:3: Namespace prefix xlink"},
        {{{"a.svg", "<svg width='4.5' height='4'/>"}}, "a.svg:1: expected a whole number of pixels as width"},
        {{{"a.svg", "<svg viewBox='0 0 4 4'/>"}}, "a.svg:1: expected a whole number of pixels as width"},
        {{{"a.svg", fine}, {"sheet.xml", "<sheet\ntrimm='yes'/>"}}, "sheet.xml:1: "},
        {{{"a.svg", fine}, {"sheet.xml", "<sheet effects='lights'/>"}}, "sheet.xml:1: effects=\"light\""},
        {{{"blast_f0001.svg", fine}, {"blast_f0003.svg", fine}}, "blast_f0003.svg: expected a frame blast_f0002"},
        {{{"big_blast_f0001.svg", fine}, {"big_blast_f0002.svg", fine}}, "big_blast_f0002.svg: "},
        {{{"blast_f0001.svg", fine}, {"blast_glow.svg", fine}}, "blast_glow.svg: the game would take it for a frame"},
        {{{"a.svg", svg(2045, 4, "")}}, "too much for a texture of 2048 x 2048 pixels"},
    };
    for (const auto& [files, message] : cases) {
        // Many cases use the name a.svg, and a file left over from one of them could change the
        // message of the next, so none shares a workshop.
        const Workshop workshop;
        for (const auto& [name, text] : files) workshop.write("sprites/ui/" + name, text);
        EXPECT_THAT(workshop.bakeKind(planSprites), HasSubstr(message));
    }
}

}  // namespace
