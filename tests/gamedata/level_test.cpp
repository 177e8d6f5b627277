/*
 * Checks levels on two sets of data. GameLevels runs on the game's own content: forEachLevel
 * copies and initialises the template of each map that has one and hands it, with its entry in
 * maps.xml, to a check that measures paths and casts rays at the colliders. The fixture Level
 * works on small templates that its tests write themselves and covers scenery, water, ground
 * meshes and the map loader. The free functions turn way points into chains, lengths and sample
 * places for those checks.
 */
#include <fstream>
#include <gmock/gmock.h>
#include <set>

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
#include "gamedata/levels/GroundShapes.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

// Follows nextNode until a node has no successor. An empty reference, or an object without a
// GE_EditorWayPoint, gives an empty chain. The pointers refer to objects of the level and must not
// be used after it is destroyed.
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

Vec3 raised(Vec3 place, float height) { return place + Vec3(0, height, 0); }

// Returns a solid object on the straight line, or null if the line is free. The ray is only as
// long as the distance, so nothing behind the target counts.
const SceneObject* whatStandsBetween(Vec3 from, Vec3 to) {
    const auto hit =
        Physics::castRay({from, normalizedOrZero(to - from)}, Layer("solidColliders"), glm::length(to - from));
    return hit ? &hit->object() : nullptr;
}

// Places a few steps apart, from the first node of a path to its last one.
std::vector<Vec3> stepsAlong(const std::vector<SceneObject*>& chain) {
    constexpr float step = 50.0f;
    std::vector<Vec3> places;
    for (size_t node = 1; node < chain.size(); ++node) {
        const Vec3 from = chain[node - 1]->position(), way = chain[node]->position() - from;
        // Counting starts anew at each node. A stretch of 120 gives places at 0, 50 and 100, and
        // its end is added as place 0 of the next stretch. The last node has no next stretch and
        // is not added itself.
        for (float passed = 0.0f; passed < glm::length(way); passed += step)
            places.push_back(from + normalizedOrZero(way) * passed);
    }
    return places;
}

// The levels that the game has so far, each beside what its missions count on.
class GameLevels : public testing::Test {
protected:
    GameLevels() : engine({.contentFolder = CONTENT_DIR, .fixedStep = true}) { registerGameDataClasses(); }

    // Maps without a template are passed over. The log is examined before the check runs, so it
    // covers copying and init() only. An ASSERT that fails inside the check leaves just the check,
    // and the loop goes on; the one on the level pointer ends the loop.
    template <class Check>
    void forEachLevel(Check check) {
        const XmlElement maps = readMaps();
        int levelCount = 0;
        for (const XmlElement& map : maps.children) {
            const std::string path = fmt::format("Levels/{}/{}", map.attribute("world", ""), map.attribute("name", ""));
            if (!Template::exists(path)) continue;
            ++levelCount;
            SCOPED_TRACE(path);
            const LogCapture log;
            auto* level = Template::named(path).copy().get<GE_LevelArrangement>();
            ASSERT_NE(level, nullptr);
            level->init();
            EXPECT_THAT(log.texts(LogLevel::Error), IsEmpty());
            check(*level, map);
            // Otherwise the colliders of this level could still be hit when rays are cast in the
            // next one.
            level->object().destroy();
        }
        // Without this, a wrong folder would skip each map and the test would pass having seen
        // nothing.
        EXPECT_GT(levelCount, 0);
    }

    Engine engine;
};

// The baker has compared names; this looks at the ground.
TEST_F(GameLevels, OfferWhatTheirMissionsNeed) {
    forEachLevel([](const GE_LevelArrangement& level, const XmlElement& map) {
        EXPECT_EQ(nameOf(level.groundConfig), map.attribute("ground", ""));
        EXPECT_EQ(nameOf(level.groundTexture), map.attribute("world", ""));
        EXPECT_THAT(level.towerPlacements->children(), SizeIs(*parseInt(map.attribute("buildPoints", ""))));
        EXPECT_THAT(level.heroPlacements->children(), SizeIs(3));

        // One box around the tiles, whose positions are their centres. isOnGround compares x and z
        // and ignores the height, and a place exactly on the edge counts as outside.
        Bounds ground;
        const Vec3 halfTile(groundTileSize.x * 0.5f, 0, groundTileSize.y * 0.5f);
        for (const Ref<MeshRenderer>& tile : level.groundList) {
            ground.add(tile->object().position() - halfTile);
            ground.add(tile->object().position() + halfTile);
        }
        const auto isOnGround = [&](Vec3 place) {
            return place.x > ground.low.x && place.x < ground.high.x && place.z > ground.low.z &&
                   place.z < ground.high.z;
        };
        for (const auto& parent : {level.towerPlacements, level.heroPlacements, level.namedPositionalNodesContainer})
            for (const SceneObject* place : parent->children())
                EXPECT_TRUE(isOnGround(place->position())) << place->name();
        constexpr float reach = 140.0f;  // what is nearer to an edge can hardly be dragged into the screen
        for (const SceneObject* tower : level.towerPlacements->children())
            for (const Vec3& way : {Vec3(reach, 0, 0), Vec3(-reach, 0, 0), Vec3(0, 0, reach), Vec3(0, 0, -reach)})
                EXPECT_TRUE(isOnGround(tower->position() + way)) << tower->name();

        const Vec3 hq = level.hqPLacement->position();
        for (const XmlElement* way : map.all("path")) {
            const int id = *parseInt(way->attribute("id", ""));
            SCOPED_TRACE(fmt::format("path {}", id));
            // The id serves as an index into wpBaseNodes, and chain.back() needs a node, so both
            // are asserted before they are used.
            ASSERT_LT(id, std::ssize(level.wpBaseNodes));
            const std::vector<SceneObject*> chain = chainFrom(level.wpBaseNodes[static_cast<size_t>(id)]);
            ASSERT_GT(chain.size(), 1u);
            for (const SceneObject* node : chain) EXPECT_EQ(node->get<GE_EditorWayPoint>()->pathID, id) << node->name();

            // The chain stops short of the HQ, so this last distance is added before the sum is
            // compared. A promise of 2000 accepts 1800 to 2200.
            const float toHQ = glm::length(hq - chain.back()->position());
            EXPECT_LT(toHQ, 300) << "it ends in front of the HQ";
            const float promised = *parseFloat(way->attribute("length", ""));
            EXPECT_NEAR(lengthOf(chain) + toHQ, promised, promised * 0.1f);
            EXPECT_FALSE(isOnGround(chain.front()->position())) << "enemies would appear out of thin air";
        }
    });
}

// Scenery stops bullets, heroes and the player's eye.
TEST_F(GameLevels, KeepTheirSceneryOutOfTheWay) {
    constexpr float towerReach = 600.0f, muzzleHeight = 60.0f, enemyHeight = 40.0f;
    const Vec3 towardsPlayer(0, 700, -700);
    forEachLevel([&](const GE_LevelArrangement& level, const XmlElement& map) {
        std::vector<Vec3> roads;
        for (size_t id = 0; id < level.wpBaseNodes.size(); ++id) {
            // Here id is the position of the path in the map's list and not its id attribute, so
            // maps.xml must list the paths in the order of the base nodes. Paths marked as flight
            // are neither tested for obstacles nor added to roads.
            if (map.all("path")[id]->attribute("flight")) continue;
            const std::vector<SceneObject*> chain = chainFrom(level.wpBaseNodes[id]);
            for (size_t node = 1; node < chain.size(); ++node) {
                const Vec3 from = chain[node - 1]->position(), to = chain[node]->position();
                // At right angles to the way, on the ground: a stretch along (100, 0, 0) gives (0,
                // 0, -50). With its negative it marks both edges of a lane 100 wide.
                const Vec3 aside = normalizedOrZero(Vec3(to.z - from.z, 0, from.x - to.x)) * 50.0f;
                for (const Vec3& side : {-aside, aside})
                    EXPECT_EQ(whatStandsBetween(raised(from + side, 20), raised(to + side, 20)), nullptr)
                        << "on path " << id << " to " << chain[node]->name();
            }
            constexpr float gateDepth = 250.0f;  // a gate may hide those who come through it
            for (const Vec3& place : stepsAlong(chain))
                if (glm::length(place - chain.front()->position()) > gateDepth) roads.push_back(place);
        }
        for (const Vec3& place : roads)
            EXPECT_EQ(whatStandsBetween(raised(place, enemyHeight), place + towardsPlayer), nullptr)
                << "hides the road at " << place.x << ' ' << place.z;

        for (const SceneObject* tower : level.towerPlacements->children()) {
            const Vec3 muzzle = raised(tower->position(), muzzleHeight);
            EXPECT_EQ(whatStandsBetween(muzzle, muzzle + towardsPlayer), nullptr) << "hides " << tower->name();
            // Both limits below apply. Of 20 places in reach, 16 must be in sight; of 9 places, 80
            // percent would be 7.2, so the lower limit of 8 decides.
            int inReach = 0, inSight = 0;
            for (const Vec3& place : roads) {
                if (glm::length(place - tower->position()) > towerReach) continue;
                ++inReach;
                inSight += !whatStandsBetween(muzzle, raised(place, enemyHeight));
            }
            EXPECT_GE(inSight, 8) << tower->name() << " has hardly anything to shoot at";
            EXPECT_GE(inSight, inReach * 0.8f) << tower->name() << " looks at scenery";
        }
        // Heroes land and are sent to repair; they can't swim.
        for (const auto& parent : {level.heroPlacements, level.towerPlacements})
            for (const SceneObject* place : parent->children())
                EXPECT_FALSE(Physics::castRay({raised(place->position(), 1000), Vec3(0, -1, 0)},
                                              {"solidColliders", "cantWalk"}, 1000.0f))
                    << "nobody can stand at " << place->name();
    });
}

// Walks from one place to all that can be reached, in steps as wide as a hero.
class Walk {
public:
    // A flood fill over a grid. Cells to try lie on a stack; one that is free and new goes into
    // reached and puts its four neighbours on the stack. A blocked start leaves reached empty. The
    // rays are cast here, so the level must stand while this runs, but reaches() no longer needs
    // it.
    explicit Walk(Vec3 start) {
        std::vector<Cell> open = {cellAt(start)};
        while (!open.empty()) {
            // A copy, since pop_back would leave a reference dangling.
            const auto [x, z] = open.back();
            open.pop_back();
            // The limit of 40 cells, 2400 units each way from the origin, ends the search: where
            // no collider is, no ray hits and open ground would go on for ever. Looking into
            // reached keeps it from running back and forth between neighbours.
            if (std::abs(x) > 40 || std::abs(z) > 40 || reached.contains({x, z}) || isBlocked({x, z})) continue;
            reached.insert({x, z});
            for (const auto& [dx, dz] : {Cell(1, 0), Cell(-1, 0), Cell(0, 1), Cell(0, -1)})
                open.emplace_back(x + dx, z + dz);
        }
    }

    bool reaches(Vec3 place) const { return reached.contains(cellAt(place)); }

private:
    using Cell = std::pair<int, int>;
    static constexpr float step = 60.0f;

    // Rounds to the nearest centre: 100 / 60 is 1.67 and gives cell 2, whose centre is at 120.
    // isBlocked then tests that centre for the whole cell.
    static Cell cellAt(Vec3 place) {
        return {static_cast<int>(std::round(place.x / step)), static_cast<int>(std::round(place.z / step))};
    }
    static bool isBlocked(Cell cell) {
        const Vec3 above(static_cast<float>(cell.first) * step, 1000, static_cast<float>(cell.second) * step);
        return Physics::castRay({above, Vec3(0, -1, 0)}, {"solidColliders", "cantWalk"}, 1000.0f).has_value();
    }

    std::set<Cell> reached;
};

TEST_F(GameLevels, LetHeroesWalkToEveryTower) {
    forEachLevel([](const GE_LevelArrangement& level, const XmlElement&) {
        const Walk walk(level.heroPlacements->child(0)->position());
        for (const SceneObject* tower : level.towerPlacements->children())
            EXPECT_TRUE(walk.reaches(tower->position())) << tower->name();
    });
}

class Level : public testing::Test {
protected:
    Level() : engine({.contentFolder = content.folder(), .fixedStep = true}) { registerGameDataClasses(); }

    // Each call writes the same file, so templates read before are forgotten first, or the former
    // text could be copied again.
    SceneObject& copyOf(std::string_view xml) const {
        Template::forgetAll();
        content.write("templates/test.xml", xml);
        return Template::named("templates/test").copy();
    }

    // Declared before the engine, whose constructor needs the folder: members are initialised in
    // this order.
    TestContent content;
    Engine engine;
};

TEST_F(Level, KnowsItsSceneryAndDecals) {
    // Scenery is found at any depth, so the branch inside the tree counts, while the inactive one
    // is left out. Of the decals only direct children of the container count, so the stone inside
    // the road is not in the list below.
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
    // With one second per frame the offsets can be counted in frames. The first moves by -0.0165
    // each: 60 frames make -0.99, and the 61st would make -1.0065 but is brought back to -0.0065.
    // The second moves by -0.0275, so -1.65 after 60 frames has become -0.65.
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
    // This is static and would keep its value for tests that follow.
    RVTime::deltaTime = 0.016f;
}

TEST_F(Level, GroundGoesOnAsInAMirror) {
    const auto* tile = copyOf(R"(<object><GroundTile margin="-256 0"/></object>)").get<MeshRenderer>();
    // The tile itself reaches from -512 to 512, and the margin adds 256 on the left. That is a
    // quarter of its width, so the texture coordinate there is 0.25 instead of -0.25, which
    // continues the picture mirrored.
    EXPECT_EQ(tile->bounds().low.x, -768);
    EXPECT_EQ(tile->bounds().high.x, 512);
    EXPECT_EQ(tile->mesh->vertices()[0].x, -768);
    EXPECT_EQ(tile->mesh->uvs()[0].x, 0.25f);
}

TEST_F(Level, WavesRunOverWaterPlanes) {
    SceneObject& sea = copyOf(
        R"(<object position="100 0 0"><GE_SetPiece_MovingWater waterPlain="."/><GroundPicture size="20 20"/></object>)");
    engine.runFrame();
    engine.runFrame();
    const auto corners = sea.get<MeshRenderer>()->mesh->vertices();
    // Read with no frame run in between, so it is the time of the last frame that moved the
    // corners.
    const float time = static_cast<float>(Time::game());
    for (const Vec3& corner : corners)
        EXPECT_NEAR(corner.y, 35 * std::sin(time * 0.65f + corner.x * 200.1f + (corner.z + 100) * 0.015f), 0.01f);
}

TEST_F(Level, MapsOfOtherProgramsCanBeRead) {
    // The object without a type is left out with one error. The note is passed over without one,
    // and the tree has no s, which is read as 0.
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
