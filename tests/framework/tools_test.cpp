// Small helpers: the screen's measures, angles, chance, names, and models in frames.
#include <fmt/ranges.h>
#include <gmock/gmock.h>

#include "engine/frame/Engine.h"
#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "engine/render/MeshRenderer.h"
#include "engine/scene/RangedFloat.h"
#include "framework/ResetFramework.h"
#include "framework/sprites/RVBaseObject.h"
#include "framework/tools/Figures.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/RVDeviceData.h"
#include "framework/tools/RVTools.h"
#include "framework/tools/TableRows.h"

namespace {

TEST(DeviceData, MeasuresTheScreen) {
    const struct {
        int width, height;
        float density;
        bool isHD;
        float inches, baseWidth;
    } devices[] = {{1920, 1080, 480, true, 4.589f, 1365.333f}, {1024, 768, 0, false, 17.778f, 1024}};
    for (const auto& [width, height, density, isHD, inches, baseWidth] : devices) {
        const Engine engine({.width = width, .height = height, .density = density});
        resetFramework();
        RVDeviceData::init();
        EXPECT_EQ(RVDeviceData::isHD(), isHD);
        EXPECT_NEAR(RVDeviceData::physicalSize(), inches, 0.01f);
        EXPECT_NEAR(RVDeviceData::ratioAdjustedBaseWidth(), baseWidth, 0.01f);
        EXPECT_NEAR(RVDeviceData::ratioSurplusP(), baseWidth / 1024 - 1, 0.001f);
    }
}

TEST(MathLib, KnowsTheWayAround) {
    EXPECT_NEAR(MathLib::getShortestAngleDiff(0.1f, 6.2f), 0.1832f, 0.0001f);
    EXPECT_FLOAT_EQ(MathLib::getRadians(1, 1, 1, 3), 1.5707964f);
    EXPECT_FLOAT_EQ(MathLib::getXZVec3DiffRadians({1, 9, 1}, {3, 5, 3}), 0.78539819f);
    EXPECT_FLOAT_EQ(MathLib::radiansToXZVector3(MathLib::R90, 10).z, 10);
    EXPECT_FALSE(MathLib::circleWithinCircle(0, 0, 1, 2, 0, 1));  // they only touch
    EXPECT_TRUE(MathLib::circleWithinCircle(0, 0, 1, 1.9f, 0, 1));
    EXPECT_EQ(MathLib::getMagnitude(3, 4), 5);
    const Vec3 path[] = {{0, 0, 0}, {0, 8, 0}, {8, 8, 0}, {8, 0, 0}};
    EXPECT_EQ(MathLib::CalculateBezierPoint(0, path[0], path[1], path[2], path[3]), path[0]);
    EXPECT_EQ(MathLib::CalculateBezierPoint(0.5f, path[0], path[1], path[2], path[3]), Vec3(4, 6, 0));
}

TEST(Chance, ReachesEveryPlaceAndNoOther) {
    Random::seed(1);
    std::array<int, 3> counts{};
    for (int draw = 0; draw < 3000; ++draw) ++counts.at(static_cast<size_t>(MathLib::randomIntFromArray(counts)));
    for (const int count : counts) EXPECT_NEAR(count, 1000, 120);
    EXPECT_EQ(RVTools::randomIndex(0), -1);

    const RangedFloat range(5, 2);
    for (int draw = 0; draw < 100; ++draw) {
        EXPECT_GE(range.GetRandomValue(), 2);
        EXPECT_LE(range.GetRandomValue(), 5);
    }
}

TEST(Names, BecomeWords) {
    const struct {
        std::string_view name, words, capitals;
    } cases[] = {{"heroCoins", " Hero Coins", "HeroCoins"},
                 {"level2", " Level 2", "Level2"},
                 {"", "", ""},
                 {"a", " A", "A"},
                 {"the big gun", " Thebiggun", "The Big Gun"},
                 {"ROCKET hell", " R O C K E Thell", "ROCKET Hell"}};
    for (const auto& [name, words, capitals] : cases) {
        EXPECT_EQ(RVTools::ToSpaceSeparatedStringFromCamelCase(name), words);
        EXPECT_EQ(RVTools::ToCapitalCase(name), capitals);
    }
    EXPECT_EQ(RVTools::ToUpperFromCamelCase("shockWave"), " SHOCK WAVE");
}

class Models : public testing::Test {
protected:
    Models() { model.setPosition({100, 0, 0}); }

    // From the model's place on, so that it is as large as told.
    void addBox(Vec3 size) {
        MeshRenderer& renderer = SceneObject::create("part", &model).add<MeshRenderer>();
        renderer.mesh = Mesh::create();
        renderer.mesh->setVertices(std::array{Vec3(0.0f), size});
    }

    Engine engine{{}};
    SceneObject& model = SceneObject::create("model");
};

TEST_F(Models, FitIntoAFrame) {
    const struct {
        std::string_view what;
        Vec3 size;
        bool scaleIfSmaller;
        float scale;
    } cases[] = {
        {"small enough", {10, 10, 10}, false, 1},  {"to be enlarged", {10, 10, 10}, true, 4},
        {"too long", {60, 10, 100}, false, 0.5f},  {"too high", {10, 100, 50}, false, 0.4f},
        {"a flat picture", {60, 20, 0}, false, 1},
    };
    for (const auto& [what, size, scaleIfSmaller, scale] : cases) {
        addBox(size);
        const Vec3 middle = RVTools::Fit3DModelToFrame(model, 50, 40, scaleIfSmaller);
        EXPECT_EQ(model.localScale(), Vec3(scale)) << what;
        EXPECT_EQ(middle, Vec3(100, 0, 0) + size * scale * 0.5f) << what;
        model.child(0)->destroy();
        model.setLocalScale(1);
    }
}

TEST_F(Models, KnowWhoIsAboveThem) {
    SceneObject& top = SceneObject::create("top");
    top.add<RVBaseObject>();
    SceneObject& middle = SceneObject::create("middle", &top);
    SceneObject& below = SceneObject::create("below", &middle);
    below.add<RVBaseObject>();
    EXPECT_EQ(RVTools::findComponentInParentHeirarchy<RVBaseObject>(below), top.get<RVBaseObject>());
    EXPECT_EQ(RVTools::findComponentInParentHeirarchy<RVBaseObject>(below, &top), top.get<RVBaseObject>());
    EXPECT_EQ(RVTools::findComponentInParentHeirarchy<RVBaseObject>(below, &middle), nullptr);
}

TEST(Figures, HaveAsManyDecimalsAsTheyNeed) {
    const std::pair<float, std::string_view> cases[] = {{12.0f, "12"},           {12.5f, "12.5"},
                                                        {9.999999f, "10"},       {0.29f * 100, "29"},
                                                        {1234567.0f, "1234567"}, {-0.25f, "-0.25"}};
    for (const auto& [value, text] : cases) EXPECT_EQ(exactText(value), text);
}

TEST(TableRows, TellWhatIsMisspeltOrMissing) {
    const std::vector<RowKind> kinds = {{"names", {"heading?"}, {{"name", {"is"}}}}, {"space", {"height"}}};
    const std::pair<const char*, const char*> rows[] = {
        {"<names><name is='Zoë'/></names><space height='2'/>", ""},
        {"<nams/>", "credits:1: <nams> means nothing here; expected names, space"},
        {"<names haeding='WRITING'/>", "credits:1: <names> has no 'haeding'; it has heading"},
        {"<names><name iz='Zoë'/></names>", "credits:1: <name> has no 'iz'; it has is"},
        {"<space/>", "credits:1: <space> lacks its 'height'"},
    };
    for (const auto& [row, mistake] : rows) {
        const LogCapture log;
        checkRows(*parseXml(fmt::format("<credits>{}</credits>", row), "credits"), "credits", kinds);
        EXPECT_EQ(fmt::format("{}", fmt::join(log.texts(LogLevel::Error), "\n")), mistake);
    }
}

}  // namespace
