#include <fstream>
#include <gmock/gmock.h>

#include "engine/animation/Animator.h"
#include "engine/log/Log.h"
#include "engine/physics/Physics.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Classes.h"
#include "engine/time/Time.h"
#include "framework/Stage.h"
#include "framework/tools/RVTime.h"
#include "gamedata/GameDataClasses.h"
#include "gamedata/kinds/EnumNames.h"
#include "gamedata/levels/GE_LevelArrangement.h"
#include "gamedata/levels/GE_MapLoader.h"
#include "gamedata/levels/GE_SetPiece_MovingWater.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

std::vector<SceneObject*> chainFrom(const Ref<SceneObject>& start) {
    constexpr size_t longest = 100;  // or it runs in a circle
    std::vector<SceneObject*> chain;
    for (auto* node = start ? start->get<GE_EditorWayPoint>() : nullptr; node && chain.size() < longest;
         node = node->nextNode.get())
        chain.push_back(&node->object());
    return chain;
}

float lengthOf(const std::vector<SceneObject*>& chain) {
    float length = 0.0f;
    for (size_t node = 1; node < chain.size(); ++node)
        length += glm::length(chain[node]->position() - chain[node - 1]->position());
    return length;
}

XmlElement readMaps() {
    std::ifstream file(SOURCE_DIR "/content/missions/maps.xml");
    return parseXml(std::string(std::istreambuf_iterator<char>(file), {}), "maps.xml").value();
}

// The baker has compared names; this looks at the ground.
TEST(Levels, OfTheGameOfferWhatTheirMissionsNeed) {
    const Engine engine({.contentFolder = CONTENT_DIR, .fixedStep = true});
    registerGameDataClasses();
    const XmlElement maps = readMaps();
    int levelCount = 0;
    for (const XmlElement& map : maps.children) {
        const std::string name(map.attribute("name", ""));
        const std::string path = fmt::format("Levels/{}/{}", map.attribute("world", ""), name);
        if (!Template::exists(path)) continue;
        ++levelCount;
        SCOPED_TRACE(path);
        const LogCapture log;
        auto* level = Template::named(path).copy().get<GE_LevelArrangement>();
        ASSERT_NE(level, nullptr);
        level->init();
        EXPECT_THAT(log.texts(LogLevel::Error), IsEmpty());
        EXPECT_EQ(nameOf(level->groundConfig), map.attribute("ground", ""));
        EXPECT_EQ(nameOf(level->groundTexture), map.attribute("world", ""));
        EXPECT_THAT(level->towerPlacements->children(), SizeIs(*parseInt(map.attribute("buildPoints", ""))));
        EXPECT_THAT(level->heroPlacements->children(), SizeIs(3));

        Bounds ground;
        for (const Ref<MeshRenderer>& tile : level->groundList) ground.add(tile->bounds());
        const auto isOnGround = [&](Vec3 place) {
            return place.x > ground.low.x && place.x < ground.high.x && place.z > ground.low.z &&
                   place.z < ground.high.z;
        };
        for (const auto& parent : {level->towerPlacements, level->heroPlacements, level->namedPositionalNodesContainer})
            for (const SceneObject* place : parent->children())
                EXPECT_TRUE(isOnGround(place->position())) << place->name();

        const Vec3 hq = level->hqPLacement->position();
        for (const XmlElement* way : map.all("path")) {
            const int id = *parseInt(way->attribute("id", ""));
            SCOPED_TRACE(fmt::format("path {}", id));
            ASSERT_LT(id, std::ssize(level->wpBaseNodes));
            const std::vector<SceneObject*> chain = chainFrom(level->wpBaseNodes[static_cast<size_t>(id)]);
            ASSERT_GT(chain.size(), 1u);
            for (const SceneObject* node : chain) EXPECT_EQ(node->get<GE_EditorWayPoint>()->pathID, id) << node->name();

            const float toHQ = glm::length(hq - chain.back()->position());
            EXPECT_LT(toHQ, 300) << "it ends in front of the HQ";
            const float promised = *parseFloat(way->attribute("length", ""));
            EXPECT_NEAR(lengthOf(chain) + toHQ, promised, promised * 0.1f);
            EXPECT_FALSE(isOnGround(chain.front()->position())) << "enemies would appear out of thin air";
            if (way->attribute("flight")) continue;
            for (size_t node = 1; node < chain.size(); ++node) {
                const Vec3 knee(0, 20, 0), from = chain[node - 1]->position() + knee,
                                           to = chain[node]->position() + knee;
                const auto obstacle = Physics::castRay({from, normalizedOrZero(to - from)}, Layer("solidColliders"),
                                                       glm::length(to - from));
                EXPECT_FALSE(obstacle) << obstacle->object().name() << " stands in the way to " << chain[node]->name();
            }
        }
        level->object().destroy();
    }
    EXPECT_GT(levelCount, 0);
}

class Level : public testing::Test {
protected:
    Level() : engine({.contentFolder = content.folder(), .fixedStep = true}) { registerGameDataClasses(); }

    SceneObject& copyOf(std::string_view xml) const {
        Template::forgetAll();
        content.write("templates/test.xml", xml);
        return Template::named("templates/test").copy();
    }

    TestContent content;
    Engine engine;
};

TEST_F(Level, KnowsItsSceneryAndDecals) {
    SceneObject& object = copyOf(R"(<object name="level">
        <GE_LevelArrangement groundTexture="horror" solidCollidersContainer="solid" groundDecalsContainer="flat"/>
        <object name="solid"><object name="tree"><GE_BaseScenery/><object name="branch"><GE_BaseScenery/></object></object>
          <object name="felled" active="false"><GE_BaseScenery/></object></object>
        <object name="flat"><object name="road"><object name="stone"/></object><object name="puddle"/></object>
        </object>)");
    object.find("tree")->add<Animator>();
    auto& level = *object.get<GE_LevelArrangement>();
    level.init();
    std::vector<std::string> names;
    for (const GE_BaseScenery* scenery : level.getSolidScenery()) names.push_back(scenery->object().name());
    for (const SceneObject* decal : level.getGroundDecals()) names.push_back(decal->name());
    EXPECT_THAT(names, ElementsAre("tree", "branch", "road", "puddle"));
    EXPECT_EQ(object.getBelow<Animator>(), nullptr) << "levels stand still in battle";
    EXPECT_EQ(level.GetWorldName(), "HORROR");
}

TEST_F(Level, WaterDrifts) {
    auto& level =
        *copyOf(R"(<object><GE_LevelArrangement animateWaterMaterial="true"/></object>)").get<GE_LevelArrangement>();
    level.waterPlainMaterial = Material::create("water", "spriteAtlasTransparent");
    RVTime::deltaTime = 1.0f;
    const auto run = [&](int frames) {
        while (frames-- > 0) engine.runFrame();
    };
    run(60);
    EXPECT_NEAR(level.waterTexOX, -0.99f, 0.001f);
    EXPECT_NEAR(level.waterTexOY, -0.65f, 0.001f) << "it came round once";
    run(1);
    EXPECT_NEAR(level.waterTexOX, -0.0065f, 0.001f);

    level.waterPlainMaterial = nullptr;
    run(1);
    EXPECT_FALSE(level.animateWaterMaterial);
    RVTime::deltaTime = 0.016f;
}

TEST_F(Level, WavesRunOverWaterPlanes) {
    SceneObject& sea = copyOf(
        R"(<object position="100 0 0"><GE_SetPiece_MovingWater waterPlain="."/><GroundPicture size="20 20"/></object>)");
    engine.runFrame();
    engine.runFrame();
    const auto corners = sea.get<MeshRenderer>()->mesh->vertices();
    const float time = static_cast<float>(Time::game());
    for (const Vec3& corner : corners)
        EXPECT_NEAR(corner.y, 35 * std::sin(time * 0.65f + corner.x * 200.1f + (corner.z + 100) * 0.015f), 0.01f);
}

TEST_F(Level, MapsOfOtherProgramsCanBeRead) {
    content.write("maps/old.xml", R"(<map><layer>
        <object type="rock" group="solid" x="1.5" y="-2" r="90" s="2"><property name="kind" val="mossy"/><note/></object>
        <object group="solid" x="1" y="1" r="0"/>
        <object type="tree" group="solid" x="3" y="4" r="0"/></layer></map>)");
    const LogCapture log;
    const std::vector<GE_MapItem> items = GE_MapLoader::loadMap("maps/old");
    ASSERT_THAT(items, SizeIs(2));
    EXPECT_EQ(items[0].objName, "rock");
    EXPECT_EQ(items[0].x, 1.5f);
    EXPECT_EQ(items[0].s, 2.0f);
    EXPECT_THAT(items[0].properties, ElementsAre(testing::Pair("kind", "mossy")));
    EXPECT_EQ(items[1].s, 0.0f);
    EXPECT_THAT(log.texts(LogLevel::Error), SizeIs(1));
    EXPECT_THAT(GE_MapLoader::loadMap("maps/none"), IsEmpty());
    EXPECT_TRUE(log.has("failed to find level: maps/none"));
}

}  // namespace
