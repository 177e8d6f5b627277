// Drawn objects, their pools, and the crowd of triangles.
#include <gmock/gmock.h>

#include "engine/log/Log.h"
#include "framework/Stage.h"
#include "framework/sprites/RVDynamicMesh.h"
#include "framework/sprites/RVFontCharacterSprite.h"
#include "framework/sprites/RVObjectPool.h"
#include "framework/tools/RVTime.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::SizeIs;

namespace {

// Member order matters here. The stage's initialiser passes content to withSprites, which writes
// the sheet into the content folder before the stage is made with that folder, so content has to
// be declared, and thus constructed, before stage.
class Objects : public testing::Test {
protected:
    // deltaP is static and outlives a test. Some tests set it to 0 or 2, so each one starts here
    // by putting it back to 1.
    Objects() : stage(withSprites(content)) {
        RVAtlasLoader::loadSheet("spritesheets/", "sheet", false);
        RVTime::deltaP = 1;
    }
    void run(int frames) {
        while (frames-- > 0) stage.engine.runFrame();
    }
    RVBaseObject& addSprite(std::string_view name) { return *stage.root.createSpriteNamed(name); }

    TestContent content;
    Stage stage;

private:
    // It is static because it runs inside the initialiser list, before the fixture is complete. It
    // works only on the content it is given and hands back the folder that the stage needs.
    static const std::filesystem::path& withSprites(const TestContent& content) {
        std::string sprites = "<SubTexture name=\"icon\" x=\"0\" y=\"0\" width=\"20\" height=\"10\"/>";
        // The four frames are named blast_f0001 to blast_f0004 and start at x = 1 to 4. That shift
        // of one pixel lets shownFrame tell them apart, so the x values cannot be changed alone.
        for (int frame = 1; frame <= 4; ++frame)
            sprites +=
                fmt::format("<SubTexture name=\"blast_f000{0}\" x=\"{0}\" y=\"0\" width=\"8\" height=\"8\"/>", frame);
        content.writeSheet("sheet", sprites);
        return content.folder();
    }
};

// The part of the texture that a sprite shows starts one pixel later with each frame.
int shownFrame(const RVBaseObject& sprite) {
    // The sum holds for a sheet 256 pixels wide. The third frame starts at x = 3, so u is 3/256,
    // which gives 3 - 1 = 2, counted from 0 as currentFrame does.
    return static_cast<int>(std::lround(sprite.meshRenderer()->mesh->uvs()[0].x * 256)) - 1;
}

TEST_F(Objects, PlayTheirFrames) {
    // At 0.5 a picture stays for two runs, and without looping the last one, 3, stays for good. At
    // 1 the looping sprite goes from 3 back to 0. At 0 it stands still although it may loop.
    const struct {
        float framerate;
        bool loops;
        std::vector<int> frames;
    } cases[] = {{0.5f, false, {0, 1, 1, 2, 2, 3, 3, 3, 3, 3}},
                 {1, true, {1, 2, 3, 0, 1, 2, 3, 0, 1, 2}},
                 {0, true, {0, 0, 0, 0, 0, 0, 0, 0, 0, 0}}};
    for (const auto& [framerate, loops, expected] : cases) {
        RVBaseObject& blast = addSprite("blast");
        run(1);
        blast.setFramerate(framerate);
        blast.loopAnimation = loops;
        run(1);  // it steps from the next frame on
        std::vector<int> frames;
        for (size_t count = 0; count < expected.size(); ++count) {
            // The picture is noted before the next run, so the first entry of each list shows the
            // state after the two runs above.
            frames.push_back(shownFrame(blast));
            run(1);
        }
        EXPECT_EQ(frames, expected) << framerate;
    }
}

// With four frames at a rate of 1, the blast is still there after three runs and gone after the
// fourth. The Ref turns false when its object ends, so it can be asked afterwards, where a plain
// reference could not.
TEST_F(Objects, MayEndWithTheirAnimation) {
    const Ref<RVBaseObject> blast = addSprite("blast"), icon = addSprite("icon");
    for (const auto& sprite : {blast, icon}) {
        sprite->setFramerate(1);
        sprite->autoDestruct = true;
    }
    run(3);
    EXPECT_TRUE(blast);
    run(1);
    EXPECT_FALSE(blast);
    EXPECT_TRUE(icon);  // a single picture has no end
}

// A frame number outside the range is held to the nearest end: 99 becomes 3 and -3 becomes 0.
TEST_F(Objects, ShowOnlyFramesThatTheyHave) {
    RVBaseObject& sprite = addSprite("blast");
    sprite.setCurrentFrame(99);
    EXPECT_EQ(sprite.currentFrame(), 3);
    EXPECT_EQ(shownFrame(sprite), 3);
    sprite.swapSpriteDataByName("icon");
    // The frame is still 3 from the blast, but the icon has a single picture. The update has to
    // cope with that number, and the width of 20 shows that the icon's picture was taken.
    sprite.updateSpriteFrame();
    EXPECT_EQ(sprite.w(), 20.0f);
    sprite.setCurrentFrame(-3);
    EXPECT_EQ(sprite.currentFrame(), 0);

    const LogCapture log;
    // An object from createCustomObject has no mesh to put the picture on. The swap reports this
    // by the object's name and goes on.
    stage.root.createCustomObject<RVBaseObject>("bare")->swapSpriteDataByName("icon");
    EXPECT_TRUE(log.has("swapSpriteData failed - no MeshFilter (:customObj_bare)"));
}

// The template names no component, so neither call finds the type it has to return. Both return
// null and log one error with the template's name, and the last check makes sure that no half-made
// object stays in the scene.
TEST_F(Objects, AreMadeWholeOrNotAtAll) {
    content.write("templates/stone.xml", "<object name=\"stone\"/>");
    const Template& stone = Template::named("templates/stone");
    const LogCapture log;
    EXPECT_EQ(stage.root.createObjectFromPrefab(stone), nullptr);
    EXPECT_EQ(stage.root.createTypedObjectFromPrefab<RVFontCharacterSprite>(stone), nullptr);
    EXPECT_THAT(log.texts(LogLevel::Error),
                ElementsAre(HasSubstr("(templates/stone)"), HasSubstr("(templates/stone)")));
    EXPECT_EQ(Scene::root().find("stone"), nullptr);
}

TEST_F(Objects, HideWithTheirTouchBox) {
    RVBaseObject &icon = addSprite("icon"), &child = addSprite("icon");
    // The child hangs below the icon to show that setVisible affects the renderer and the box of
    // its own object only.
    child.object().setParent(&icon.object());
    const BoxCollider& box = icon.object().add<BoxCollider>();
    icon.setVisible(false);
    EXPECT_FALSE(box.isEnabled());
    EXPECT_FALSE(icon.meshRenderer()->isEnabled());
    EXPECT_TRUE(child.meshRenderer()->isEnabled());
    // This switches the icon's own renderer on as well, but leaves its visible state at false. The
    // following setVisible(false) therefore sees no change and does not touch the renderer.
    icon.setVisibleChildren(true);
    icon.setVisible(false);  // as it is already: what was done by hand stays
    EXPECT_TRUE(icon.meshRenderer()->isEnabled());
}

TEST_F(Objects, TakeTheirPartsAlongWhenTheyGo) {
    struct Part : RVBaseObject {
        // The count goes up before the base class does its work, and the base call is what carries
        // the destruct on to the parts below. The pointer has to be set before the part goes.
        void destruct() override { ++*ends, RVBaseObject::destruct(); }
        int* ends = nullptr;
    };
    int ends = 0;
    RVBaseObject& top = addSprite("icon");
    RVBaseObject* parent = &top;
    // Each part hangs below the one before, so the count reaches 3 only if the destruct goes down
    // the whole chain and not just to the direct children.
    for (int depth = 0; depth < 3; ++depth) {
        Part& part = *stage.root.createCustomObject<Part>("part");
        part.ends = &ends;
        part.object().setParent(&parent->object());
        parent = &part;
    }
    top.destruct();
    EXPECT_EQ(ends, 3);
    const LogCapture log;
    // No frame runs between the two calls. The second one is noticed and logged, not carried out
    // again.
    top.destruct();
    EXPECT_TRUE(log.has("## ERROR: caught double destruct on: gameSprite_icon"));
}

// After three of the ten frames the scale has to lie well between 1 and 1.5; the bounds leave the
// exact curve open. A repeated call on the way must not make the scale jump, while ScaleToBase
// works at once, without a frame.
TEST_F(Objects, GrowWhileTheyArePressed) {
    RVBaseObject& button = addSprite("icon");
    button.ScaleBtn(1.5f, 10);
    run(3);
    const float half = button.object().localScale().x;
    EXPECT_GT(half, 1.1f);
    EXPECT_LT(half, 1.4f);
    button.ScaleBtn(1.5f, 10);  // it is on its way
    EXPECT_EQ(button.object().localScale().x, half);
    run(10);
    EXPECT_EQ(button.object().localScale(), Vec3(1.5f));
    button.ScaleToBase();
    EXPECT_EQ(button.object().localScale(), Vec3(1));
}

// The pool belongs to the derived fixture, so it is destroyed before the stage and the content of
// the base.
class Pools : public Objects {
protected:
    RVBaseObject& add() {
        RVBaseObject& object = addSprite("blast");
        pool.addObjectToPool(object);
        return object;
    }
    RVObjectPool pool;
};

// The pool hands out its objects in the order in which they came in. After b, a, c are returned,
// they come out again as b, a, c.
TEST_F(Pools, HandOutTheLongestWaiting) {
    const LogCapture log;
    RVBaseObject &a = add(), &b = add(), &c = add();
    EXPECT_FALSE(a.object().isActive());
    for (const RVBaseObject* expected : {&a, &b, &c}) {
        RVBaseObject* given = pool.getAvailableObject<RVBaseObject>();
        EXPECT_EQ(given, expected);
        EXPECT_TRUE(given->object().isActive());
        given->setCurrentFrame(2);
    }
    EXPECT_EQ(pool.getAvailableObject<RVBaseObject>(), nullptr);
    EXPECT_THAT(log.texts(LogLevel::Warning), ElementsAre("RVObjectPool getAvailableObject > ran out of objects"));
    // The second destruct of b finds it waiting already and must not enter it twice, so three
    // objects are available and not four.
    for (RVBaseObject* returned : {&b, &a, &c, &b}) returned->destruct();
    EXPECT_EQ(pool.numAvailable(), 3);
    for (const RVBaseObject* expected : {&b, &a, &c}) {
        EXPECT_EQ(pool.getAvailableObject<RVBaseObject>(), expected);
        // Each object was left at frame 2 above. Being handed out again starts it at frame 0.
        EXPECT_EQ(expected->currentFrame(), 0);
    }
    EXPECT_EQ(pool.numTotal(), 3);
}

TEST_F(Pools, GetTheirObjectsBackFromOthers) {
    const Ref<RVBaseObject> trail = add();
    RVBaseObject& rocket = addSprite("icon");
    pool.getAvailableObject<RVBaseObject>()->object().setParent(&rocket.object());
    EXPECT_FALSE(trail);  // a reference from an earlier life
    // The pooled object hangs below the rocket and goes with it, which for a pooled object means
    // going back to the pool. The next request therefore gets one.
    rocket.destruct();
    run(1);
    RVBaseObject* again = pool.getAvailableObject<RVBaseObject>();
    ASSERT_TRUE(again);

    again->object().setParent(&addSprite("icon").object());
    // Here destroy is called on the scene object itself, so the pooled child is lost with its
    // parent. The pool must notice this and return null rather than an object that has ended.
    again->object().parent()->destroy();  // without asking anybody
    run(1);
    EXPECT_EQ(pool.numAvailable(), 0);
    EXPECT_EQ(pool.getAvailableObject<RVBaseObject>(), nullptr);
}

TEST_F(Pools, GetTheirObjectsBackWholeWhenEverythingElseGoes) {
    RVBaseObject& blast = add();
    RVBaseObject& spark = addSprite("icon");
    spark.object().setParent(&blast.object());
    blast.object().setParent(&stage.root.object());
    ASSERT_EQ(pool.getAvailableObject<RVBaseObject>(), &blast);
    // The parent is set again after the object was handed out, so that destructObjects is sure to
    // meet it below the root. The spark below it has to survive the return, hence the child count
    // of 1.
    blast.object().setParent(&stage.root.object());
    stage.root.destructObjects();
    EXPECT_EQ(pool.numAvailable(), 1);
    EXPECT_EQ(blast.object().childCount(), 1);
}

TEST_F(Pools, EndWithAllTheirObjects) {
    const Ref<RVBaseObject> waiting = add();
    pool.clearPool();
    EXPECT_FALSE(waiting);
    EXPECT_EQ(pool.numAvailable(), 0);
    // The total still counts the cleared object, while the number available drops to 0.
    EXPECT_EQ(pool.numTotal(), 1);

    auto shortLived = std::make_unique<RVObjectPool>();
    RVBaseObject& orphan = addSprite("icon");
    shortLived->addObjectToPool(orphan);
    // The pool goes before its object. A later destruct has no pool to return to and has to end
    // the object for real.
    shortLived.reset();
    orphan.destruct();
    EXPECT_FALSE(orphan.isAlive());
}

class Crowd : public Objects {
protected:
    Crowd() { run(1); }
    // The first corner stands at x, so x serves as the triangle's name when places reads the mesh
    // back. A fadeBy of 1 leaves the colour as it is.
    void add(float lifespan, float x = 0, float fadeBy = 1) {
        triangles.addTriangle(
            {.triangle = {Vec3(x, 0, 0), Vec3(x, 1, 0), Vec3(x + 1, 0, 0)}, .lifespan = lifespan, .fadeBy = fadeBy});
    }
    // It goes through the index list, three at a time, so vertices that no triangle uses are not
    // counted.
    std::vector<float> places() const {
        std::vector<float> found;
        for (size_t index = 0; index < mesh().triangles().size(); index += 3)
            found.push_back(mesh().vertices()[mesh().triangles()[index]].x);
        return found;
    }
    const Mesh& mesh() const { return *drawn.meshRenderer()->mesh; }

    // The order counts: triangles is taken from drawn, and both exist before the constructor's
    // body runs the first frame.
    RVBaseObject& drawn = *stage.root.createDynamicMesh("sparks", nullptr, 0, "");
    RVDynamicMesh& triangles = *drawn.getDynamicMeshObj();
};

// A lifespan of 2 is still drawn after two runs and gone after the third. The one of 4 is gone
// after five.
TEST_F(Crowd, LosesWhoseTimeIsOver) {
    add(2, 10);
    add(4, 20);
    run(2);
    EXPECT_THAT(places(), ElementsAre(10, 20));
    run(1);
    EXPECT_THAT(places(), ElementsAre(20));
    run(2);
    EXPECT_THAT(places(), IsEmpty());
    // No frame runs during the loop, so none of these ends by age. The count stops at 5999 because
    // the crowd takes no more.
    for (int count = 0; count < 6000; ++count) add(1);
    EXPECT_EQ(triangles.triangleCount(), 5999);
}

TEST_F(Crowd, FadesWithTheGamesTime) {
    add(100, 0, 0.5f);
    // The mesh shows the fading of the frame before. After each change of deltaP the first call
    // still shows the old step, so its result is dropped. With deltaP at 2 the factor is 0.5
    // twice: 0.25 * 0.25 = 0.0625.
    const auto brightness = [&] { return run(1), mesh().colors()[0].r; };
    EXPECT_EQ(brightness(), 1);
    EXPECT_EQ(brightness(), 0.5f);
    RVTime::deltaP = 0;
    brightness();
    EXPECT_EQ(brightness(), 0.25f);  // paused
    RVTime::deltaP = 2;
    brightness();
    EXPECT_EQ(brightness(), 0.0625f);
}

}  // namespace
