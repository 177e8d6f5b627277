#include <gmock/gmock.h>

#include "engine/log/Log.h"
#include "framework/Stage.h"
#include "framework/sprites/RVAtlasLoader.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

constexpr std::string_view folder = "spritesheets/";

std::string sprite(std::string_view name, int width = 64, int height = 32, std::string_view more = "") {
    return fmt::format("<SubTexture name=\"{}\" x=\"0\" y=\"0\" width=\"{}\" height=\"{}\" {}/>", name, width, height,
                       more);
}

// left, right, top, bottom
std::array<float, 4> edges(std::string_view name) {
    const auto& corners = RVAtlasLoader::getSpriteNamed(name)->getVertices(0);
    return {corners[0].x, corners[3].x, corners[0].y, corners[3].y};
}

TEST(SpriteSheet, SpritesLieWhereTheySatBeforeTrimming) {
    TestContent content;
    const std::string sprites =
        sprite("whole") +
        sprite("set/trimmed", 50, 40, "frameX=\"-10\" frameY=\"-20\" frameWidth=\"100\" frameHeight=\"100\"");
    content.writeSheet("sheet", sprites);
    content.writeSheet("sheet@2x", sprites);

    for (const auto& [density, scale] : {std::pair(72.0f, 1.0f), std::pair(300.0f, 0.5f)}) {
        Stage stage(content.folder(), density);
        RVAtlasLoader::loadSheet(folder, "sheet", true);
        EXPECT_THAT(edges("whole"), ElementsAre(-32 * scale, 32 * scale, 16 * scale, -16 * scale));
        EXPECT_THAT(edges("trimmed"), ElementsAre(-40 * scale, 10 * scale, 30 * scale, -10 * scale));
        const auto uvs = RVAtlasLoader::getSpriteNamed("whole")->getUVs(0);
        EXPECT_EQ(uvs[0], Vec2(0, 1));
        EXPECT_EQ(uvs[3], Vec2(64 / 256.0f, 1 - 32 / 256.0f));
    }
}

TEST(SpriteSheet, FramesBecomeOneAnimation) {
    TestContent content;
    content.writeSheet("sheet", sprite("blast_f0001", 10) + sprite("blast_f0002", 20) + sprite("blast_f0003", 30) +
                                    sprite("gp_fx_f0001") + sprite("gp_fx_f0002") + sprite("f0001_start"));
    Stage stage(content.folder());
    RVAtlasLoader::loadSheet(folder, "sheet", false);

    const auto blast = RVAtlasLoader::getSpriteNamed("blast");
    ASSERT_TRUE(blast);
    ASSERT_EQ(blast->totalFrames, 3);
    EXPECT_EQ(blast->getVertices(2)[3].x, 15.0f);
    EXPECT_FALSE(RVAtlasLoader::checkSpriteExists("blast_f0001"));
    EXPECT_TRUE(RVAtlasLoader::checkSpriteExists("blast_f0002"));
    EXPECT_EQ(RVAtlasLoader::getSpriteNamed("gp_fx")->totalFrames, 1);
    EXPECT_TRUE(RVAtlasLoader::checkSpriteExists("f0001_start"));
}

TEST(SpriteSheet, GoesWhenUnloadedButStaysOnTheScreen) {
    TestContent content;
    content.writeSheet("sheet@2x", sprite("icon"));
    Stage stage(content.folder(), 300.0f);
    LogCapture log;
    RVAtlasLoader::loadSheet(folder, "sheet", true);
    RVAtlasLoader::loadSheet(folder, "sheet", true);
    EXPECT_THAT(log.messages(), IsEmpty());
    const RVBaseObject* shown = stage.root.createSpriteNamed("icon");

    RVDeviceData::reset();  // as if the window had moved to a plain screen since
    RVAtlasLoader::unloadSheet(folder, "sheet", true);
    EXPECT_THAT(log.messages(), IsEmpty());
    EXPECT_FALSE(RVAtlasLoader::checkSpriteExists("icon"));
    EXPECT_FALSE(RVAtlasLoader::getAtlasMaterialNamed("sheet@2x"));
    EXPECT_TRUE(shown->meshRenderer()->material->texture());
}

TEST(SpriteSheet, FaultsAreReportedAndSurvived) {
    TestContent content;
    content.writeSheet("first", sprite("icon", 10));
    content.writeSheet("second", sprite("icon", 20));
    content.write("spritesheets/bare.xml",
                  "<TextureAtlas imagePath=\"gone.png\">" + sprite("bare") + "</TextureAtlas>");
    Stage stage(content.folder());

    const LogCapture log;
    RVAtlasLoader::loadSheet(folder, "nowhere", false);
    RVAtlasLoader::unloadSheet(folder, "first", false);
    RVAtlasLoader::loadSheet(folder, "first", false, "no such shader");
    RVAtlasLoader::loadSheet(folder, "second", false);
    RVAtlasLoader::loadSheet(folder, "bare", false);
    EXPECT_EQ(edges("icon")[1], 10.0f);  // the later one
    EXPECT_TRUE(stage.root.createSpriteNamed("bare")->meshRenderer()->material);
    EXPECT_THAT(
        log.texts(LogLevel::Warning),
        ElementsAre("more than one sprite was loaded with the name: icon newAtlas: second.png oldAtlas: first"));
    EXPECT_THAT(
        log.texts(LogLevel::Error),
        ElementsAre("failed to find asset: nowhere", "atlasMaterials does not contain key: first",
                    "RVAtlasLoader > failed to find unlit shader no such shader",
                    "RVAtlasLoader > failed to load atlas texture (filename:gone) referenced in atlas XML: bare"));

    EXPECT_FALSE(stage.root.createSpriteNamed("typo")->meshRenderer());
    EXPECT_THAT(RVAtlasLoader::missingSprites(), ElementsAre("typo"));
}

}  // namespace
