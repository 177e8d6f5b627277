/*
 * Builds panels, buttons, filled sprites and a percentage bar from small generated files and
 * checks them by their geometry, without looking at pixels. The fixture writes a sheet with one
 * sprite and a font, makes the stage with that folder and then loads both. Panel tests reduce the
 * mesh below a panel to its grid lines and compare these with sums made from thirds of the sprite.
 * Filled sprites are compared by area, outline and texture coordinates. No frame is run, so the
 * checks read what each call leaves behind at once.
 */
#include <gmock/gmock.h>

#include "engine/log/Log.h"
#include "engine/scene/Classes.h"
#include "engine/scene/Template.h"
#include "framework/FrameworkClasses.h"
#include "framework/Stage.h"
#include "framework/screens/UIO_SlicedPanel.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/sprites/UIO_FilledSprite.h"
#include "framework/widgets/RVVerticalPercentageBar.h"

using testing::ElementsAre;

namespace {

constexpr Color white, red{1, 0, 0, 1};

// Thirds have no exact float value, hence the tolerance. Pointwise also compares the lengths, so a
// grid line too many or too few fails as well.
auto isCloseTo(const std::vector<float>& values) { return testing::Pointwise(testing::FloatNear(0.001f), values); }

// A sprite of 90 x 60 units that fills its whole texture.
class Widgets : public testing::Test {
protected:
    // By the time the body runs, withSprite has written the files and the stage knows their
    // folder. That depends on content being declared before stage.
    Widgets() : stage(withSprite(content)) {
        RVAtlasLoader::loadSheet("spritesheets/", "sheet", false);
        RVBitmapFontLoader::loadSheet("bitmapFonts/", "font_Bruntkeep_subHeading");
    }

    // A panel carries its picture in a sprite object below it. The result is used unchecked, so
    // this is only for panels whose sprite was found.
    static const Mesh& meshBelow(const RVBaseObject& panel) { return *panel.object().getBelow<MeshRenderer>()->mesh; }

    TestContent content;
    Stage stage;

private:
    // The picture is as large as the sprite, so the sprite's texture coordinates run from 0 to 1.
    // A third of it measures 30 x 20 units, which the expected grid lines are built from.
    static const std::filesystem::path& withSprite(const TestContent& content) {
        content.write("spritesheets/sheet.xml",
                      "<TextureAtlas imagePath=\"sheet.png\">"
                      "<SubTexture name=\"frame\" x=\"0\" y=\"0\" width=\"90\" height=\"60\"/></TextureAtlas>");
        content.writePicture("spritesheets/sheet.png", 90, 60);
        content.writeFont("font_Bruntkeep_subHeading");
        return content.folder();
    }
};

// Where the grid's lines stand along the upper and the left edge, and which part of the sprite they show.
struct Grid {
    std::vector<float> x, u, y, v;

    // Vertex 0 has to be the upper left corner. Vertices with its y form the upper edge and those
    // with its x the left edge, so vertex 0 is in both. Comparing floats exactly works as long as
    // the vertices of one line get the very same value.
    explicit Grid(const Mesh& mesh) {
        for (size_t index = 0; index < mesh.vertices().size(); ++index) {
            const Vec3 corner = mesh.vertices()[index];
            const Vec2 uv = mesh.uvs()[index];
            if (corner.y == mesh.vertices()[0].y) x.push_back(corner.x), u.push_back(uv.x);
            if (corner.x == mesh.vertices()[0].x) y.push_back(corner.y), v.push_back(uv.y);
        }
    }
};

float areaOf(const Mesh& mesh) {
    float area = 0.0f;
    for (size_t first = 0; first < mesh.triangles().size(); first += 3) {
        const auto corner = [&](size_t index) { return mesh.vertices()[mesh.triangles()[first + index]]; };
        // The corners (0,0), (0,1), (1,0) run clockwise and their cross product has z = -1, which
        // adds 0.5 to the area. A triangle that faces away is subtracted, so a wrongly turned one
        // shows up in the sum.
        area -= glm::cross(corner(1) - corner(0), corner(2) - corner(0)).z * 0.5f;  // clockwise ones face the viewer
    }
    return area;
}

// A width of 600 runs from -300 to 300, and the corners keep their 30 units, which puts the inner
// lines at -270 and 270. In height, 100 less 20 gives 80.
TEST_F(Widgets, SlicedPanelsKeepTheirCorners) {
    UIO_SlicedPanel& panel = *stage.screen->createCustomObject<UIO_SlicedPanel>("panel");
    panel.initObject("frame", "abc", 600, 200, red, 5, -2);
    const Grid grid(meshBelow(panel));
    EXPECT_THAT(grid.x, ElementsAre(-300, -270, 270, 300));
    EXPECT_THAT(grid.y, ElementsAre(100, 80, -80, -100));
    EXPECT_THAT(grid.u, isCloseTo({0, 1 / 3.0f, 2 / 3.0f, 1}));
    EXPECT_THAT(grid.v, isCloseTo({1, 2 / 3.0f, 1 / 3.0f, 0}));
    EXPECT_FLOAT_EQ(areaOf(meshBelow(panel)), 600 * 200);
    // Four by four grid lines make 16 vertices, so index 15 is the last one, which shows that the
    // colour reaches the end of the mesh.
    EXPECT_EQ(meshBelow(panel).colors()[15], red);

    // The title bar is as high as the upper third of the sprite: 60 / 3 = 20. The title stands 10
    // in from the left edge and in the bar's middle, moved by the offsets 5 and -2 given above.
    EXPECT_EQ(panel.titleBarHeight(), 20.0f);
    EXPECT_EQ(panel.objTitle()->x(), 10 - 300 + 5);
    EXPECT_EQ(panel.objTitle()->y(), 100 - 10 - 2);
    panel.centerTextHorizontally();
    EXPECT_EQ(panel.objTitle()->borderLeft(), -17.0f);
}

TEST_F(Widgets, StretchedPanelsKeepTheSpritesHeight) {
    UIO_StretchedPanel& panel = *stage.screen->createCustomObject<UIO_StretchedPanel>("panel");
    panel.initObject("frame", "", 300, white);
    EXPECT_EQ(panel.h(), 60.0f);
    EXPECT_EQ(panel.objTitle(), nullptr);
    // An empty title makes no title object, so this call has to do nothing instead of using a null
    // pointer.
    panel.centerTextHorizontally();
    const Grid grid(meshBelow(panel));
    EXPECT_THAT(grid.x, ElementsAre(-150, -120, 120, 150));
    EXPECT_THAT(grid.y, ElementsAre(30, -30));
    EXPECT_THAT(grid.v, ElementsAre(1, 0));
}

// The corners take 30 each of the 135, which leaves 75 for three tiles of 25. The texture runs
// from 1/3 to 2/3, back to 1/3 and forward again: the middle tile is mirrored, so neighbours can
// share a grid line. Only an odd number of tiles ends at 2/3, where the right corner begins.
TEST_F(Widgets, TiledPanelsRepeatTheMiddle) {
    UIO_TiledPanel& panel = *stage.screen->createCustomObject<UIO_TiledPanel>("panel");
    panel.initObject("frame", "", 135, 60, white);  // 4.5 thirds of the sprite wide
    const Grid grid(meshBelow(panel));
    EXPECT_THAT(grid.x, isCloseTo({-67.5f, -37.5f, -12.5f, 12.5f, 37.5f, 67.5f}));
    EXPECT_THAT(grid.u, isCloseTo({0, 1 / 3.0f, 2 / 3.0f, 1 / 3.0f, 2 / 3.0f, 1}));
    EXPECT_THAT(grid.y, isCloseTo({30, 10, -10, -30}));
}

TEST_F(Widgets, WideButtonsKeepTheirCorners) {
    // Width and height are factors of the sprite's size: 4 * 90 = 360 and 1.5 * 60 = 90. The
    // corners still measure 30 x 20, as on a sliced panel.
    const RVBaseObject& button =
        *stage.screen->createLabeledRectangularBtn("abc", {.sprite = "frame", .width = 4.0f, .height = 1.5f});
    EXPECT_EQ(button.w(), 360.0f);
    EXPECT_EQ(button.h(), 90.0f);
    const Grid grid(meshBelow(button));
    EXPECT_THAT(grid.x, ElementsAre(-180, -150, 150, 180));
    EXPECT_THAT(grid.y, ElementsAre(45, 25, -25, -45));
}

// The panel keeps its size and its title even when the sprite is unknown; only the picture is
// lacking.
TEST_F(Widgets, AMissingSpriteLeavesAPanelEmpty) {
    UIO_SlicedPanel& panel = *stage.screen->createCustomObject<UIO_SlicedPanel>("panel");
    panel.initObject("typo", "abc", 600, 200, red);
    EXPECT_EQ(panel.w(), 600.0f);
    EXPECT_TRUE(panel.objTitle());
}

TEST_F(Widgets, FilledSpritesShowTheirShare) {
    using enum FillType;
    // An amount of 1.5 counts as 1. Radial angles are measured in a unit square that is then
    // stretched: 0.2951672 of 90 degrees is about 26.57, whose tangent is 0.5, so the cut meets
    // the far edge half way. That triangle covers 90 * 30 / 2 = 1350 of 5400 units, a share of
    // 0.25.
    const struct {
        FillType type;
        float amount;
        bool invert;
        float share;             // of the whole area
        std::vector<float> box;  // left, right, lower, upper edge of what is left
    } cases[] = {
        {Horizontal, 1.5f, false, 1, {-45, 45, -30, 30}},
        {Horizontal, 0.25f, false, 0.25f, {-45, -22.5f, -30, 30}},
        {Horizontal, 0.25f, true, 0.25f, {22.5f, 45, -30, 30}},
        {Vertical, 0.5f, false, 0.5f, {-45, 45, -30, 0}},
        {Vertical, 0.5f, true, 0.5f, {-45, 45, 0, 30}},
        {Radial90, 0.5f, false, 0.5f, {-45, 45, -30, 30}},
        {Radial90, 0.2951672f, false, 0.25f, {-45, 45, -30, 0}},  // half way up the right edge
        {Radial90, 0.2951672f, true, 0.25f, {-45, 0, -30, 30}},
        {Radial180, 0.5f, false, 0.5f, {-45, 0, -30, 30}},
        {Radial180, 0.5f, true, 0.5f, {0, 45, -30, 30}},
        {Radial180, 0.75f, true, 0.75f, {-45, 45, -30, 30}},
        {Radial360, 0.125f, true, 0.125f, {0, 45, 0, 30}},
        {Radial360, 0.25f, false, 0.25f, {-45, 0, 0, 30}},
        {Radial360, 0.5f, true, 0.5f, {0, 45, -30, 30}},
        {Radial360, 0.875f, false, 0.875f, {-45, 45, -30, 30}},
        {Radial360, 1, true, 1, {-45, 45, -30, 30}},
    };
    UIO_FilledSprite& sprite = *stage.screen->createCustomSprite<UIO_FilledSprite>("frame");
    // The colour is set before the first Fill. The cuts change the number of vertices, and the
    // last checks of the loop make sure that each new vertex is red too.
    RVMeshUtil::setMeshColorOnGameObject(sprite.object(), red);
    // One sprite goes through all the cases, so each Fill has to start from the whole picture and
    // not from what the case before left over.
    for (const auto& [type, amount, invert, share, box] : cases) {
        SCOPED_TRACE(fmt::format("type {} amount {} invert {}", static_cast<int>(type), amount, invert));
        sprite.Fill(type, amount, invert);
        const Mesh& mesh = *sprite.meshRenderer()->mesh;
        EXPECT_NEAR(areaOf(mesh), 90 * 60 * share, 1);
        const auto [low, high] = mesh.bounds();
        EXPECT_THAT((std::vector{low.x, high.x, low.y, high.y}), isCloseTo(box));
        for (size_t index = 0; index < mesh.vertices().size(); ++index) {  // the picture is cut, not bent
            // The sprite is centred on its origin, so the corner (45, 30) has to show (1, 1) and
            // the middle (0.5, 0.5). A vertex made by a cut must follow the same rule.
            const Vec2 expected = Vec2(mesh.vertices()[index]) / Vec2(90, 60) + 0.5f;
            EXPECT_LT(glm::distance(mesh.uvs()[index], expected), 0.001f);
        }
        EXPECT_EQ(mesh.colors().size(), mesh.vertices().size());
        EXPECT_EQ(mesh.colors().back(), red);
    }
}

// There are two reasons to hide, and either is enough. Filling a hidden sprite stores the amount
// but does not show it; setVisible(true) then shows it because the amount is no longer 0.
TEST_F(Widgets, FilledSpritesHideWhenEmptyOrHidden) {
    UIO_FilledSprite& sprite = *stage.screen->createCustomSprite<UIO_FilledSprite>("frame");
    const auto isShown = [&] { return sprite.meshRenderer()->isEnabled(); };
    sprite.Fill(FillType::Horizontal, 0);
    EXPECT_FALSE(isShown());
    sprite.setVisible(false);
    sprite.Fill(FillType::Horizontal, 0.5f);
    EXPECT_FALSE(isShown());
    sprite.setVisible(true);
    EXPECT_TRUE(isShown());
    EXPECT_EQ(sprite.FillAmount(), 0.5f);

    const LogCapture log;
    stage.screen->createCustomObject<UIO_FilledSprite>("bare")->Fill(FillType::Horizontal, 1);
    EXPECT_THAT(log.texts(LogLevel::Error),
                ElementsAre("No mesh filter found for customObj_bare. Make sure to create a filled sprite with "
                            "'createCustomSprite<UIO_FilledSprite>'"));
}

// 20 wide and 40 high, as the parts of the bar's template are.
struct BarPart : MeshRenderer {
    // The mesh gets vertices only and no colours, which the last check of the bar's test depends
    // on.
    void onCreate() override {
        mesh = Mesh::create();
        mesh->setVertices(std::array{Vec3(-10, 20, 0), Vec3(10, 20, 0), Vec3(-10, -20, 0), Vec3(10, -20, 0)});
    }
};

TEST_F(Widgets, PercentageBarsSplitTheirHeight) {
    // The template names its components by text, so their classes have to be registered before an
    // object is made from it.
    Classes::add<BarPart>("BarPart");
    registerFrameworkClasses();
    content.write("templates/bar.xml",
                  "<object name=\"bar\"><RVVerticalPercentageBar barTop=\"top\" barBottom=\"bottom\"/>"
                  "<object name=\"top\"><BarPart/></object><object name=\"bottom\"><BarPart/></object></object>");
    auto& bar = *stage.screen->createTypedObjectFromPrefab<RVVerticalPercentageBar>(Template::named("templates/bar"));
    EXPECT_EQ(bar.w(), 20.0f);
    EXPECT_EQ(bar.h(), 40.0f);
    // At 0.25 the part named bottom is 10 high around y = 15 and covers 10 to 20. The one named
    // top is 30 high around -5 and covers -20 to 10. They meet at 10 and fill the 40 units without
    // a gap.
    bar.setPercentage(0.25f);
    const SceneObject &top = *bar.object().find("top"), &bottom = *bar.object().find("bottom");
    EXPECT_EQ(bottom.localScale(), Vec3(1, 0.25f, 1));
    EXPECT_EQ(bottom.localPosition(), Vec3(0, 15, 0));
    EXPECT_EQ(top.localScale(), Vec3(1, 0.75f, 1));
    EXPECT_EQ(top.localPosition(), Vec3(0, -5, 0));

    bar.setTopColor(red);  // a part without colours stays white
    EXPECT_FALSE(top.get<MeshRenderer>()->mesh->hasColors());
}

TEST_F(Widgets, TexturesShiftByTheirOwnSize) {
    RVBaseObject& sprite = *stage.screen->createSpriteNamed("frame");
    // A shift of 1 moves u from 0..1 to 1..2. Scaling by 2 then works around the middle, 1.5,
    // which gives 0.5..2.5, while v stays as it was.
    RVMeshUtil::shiftThenScaleUVs(sprite.object(), {1, 0}, {2, 1});
    const auto uvs = sprite.meshRenderer()->mesh->uvs();
    EXPECT_THAT(std::vector(uvs.begin(), uvs.end()),
                ElementsAre(Vec2(0.5f, 1), Vec2(2.5f, 1), Vec2(0.5f, 0), Vec2(2.5f, 0)));

    UIO_StretchedPanel& panel = *stage.screen->createCustomObject<UIO_StretchedPanel>("panel");
    panel.initObject("frame", "", 300, white);
    const LogCapture log;
    // The panel's mesh has four by two grid lines and so more than the four corners that this
    // function can handle. It refuses with an error naming the sprite object.
    RVMeshUtil::shiftThenScaleUVs(panel.object().getBelow<MeshRenderer>()->object(), {1, 0}, {2, 1});
    EXPECT_THAT(log.texts(LogLevel::Error), ElementsAre("gameSprite_frame is not a quad"));
}

}  // namespace
