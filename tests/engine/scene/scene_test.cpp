/*
 * Tests scene objects, their components, the maths of their placement and the templates they are
 * copied from. The witness components append to one global diary, and frame() clears it, steps the
 * scene and removes the dead, so a test can compare exactly what one frame ran. Scene and diary
 * outlive a test, so the fixture clears the diary before it and resets the scene after it. The
 * template tests add a temporary folder: they write XML into it, copy templates by name, and look
 * at the objects or at the errors captured from the log.
 */
#include "engine/scene/Scene.h"

#include <array>
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/log/Log.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Classes.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Template.h"
#include "engine/time/Time.h"

using testing::ElementsAre;
using testing::SizeIs;

namespace {

std::vector<std::string> diary;

// Writes down which of its hooks ran.
struct Witness : Component {
    void onCreate() override { note("create"); }
    void onEnable() override { note("enable"); }
    void onStart() override { note("start"); }
    void onStep() override { note("step"); }
    void onDisable() override { note("disable"); }
    void onDestroy() override { note("destroy"); }
    void note(const std::string& what) { diary.push_back(object().name() + " " + what); }
};

// The lower stepOrder puts its step before those of plain Witnesses, whatever the depth or age of
// their objects.
struct Driver : Witness {
    static constexpr int stepOrder = -1;
};

// Destroys its object as soon as it exists, as a second singleton does.
struct Duplicate : Witness {
    // Replaces the hook of Witness without calling it, so no "create" is written down.
    void onCreate() override { object().destroy(); }
};

// The line written after destroy() proves that the hook runs on to its end; the object is taken
// apart later in the frame.
struct Kamikaze : Component {
    void onStep() override {
        object().destroy();
        diary.push_back("still here");
    }
};

// Makes a new object in the middle of being destroyed, to see whether it slips through when a
// scene is replaced.
struct Testator : Component {
    void onDestroy() override { SceneObject::create("heirloom"); }
};

// Two counts, the first below 2,048 and the second below 16, in every combination.
struct Ledger : Component {
    // 32,768 pairs, so a renewal that altered even one such combination of numbers would show in a
    // comparison.
    std::array<std::pair<uint32_t, uint32_t>, 2048 * 16> entries;
    Ledger() {
        // The remainder counts fastest: entry 5000 becomes {904, 2}, and the last, 32767, becomes
        // {2047, 15}.
        for (uint32_t entry = 0; entry < entries.size(); ++entry) entries[entry] = {entry % 2048, entry / 2048};
    }
};

struct SceneTest : testing::Test {
    SceneTest() { diary.clear(); }
    // Resetting destroys what is left and so may still write into the diary, which is why the next
    // test clears it first.
    ~SceneTest() override { Scene::reset(); }

    // Drops what hooks wrote since the last frame, such as "create" from add(). Removing the dead
    // belongs to the frame, so "disable" and "destroy" of an object that died before or during the
    // step are in the same list.
    static std::vector<std::string> frame() {
        diary.clear();
        Scene::step();
        Scene::removeDead();
        return diary;
    }
};

// Refers to a component and an object that may or may not be above it; the test of pooled parts
// compares the two situations.
struct Limb : Component {
    Ref<Witness> body;
    Ref<SceneObject> owner;
};

}  // namespace

TEST_F(SceneTest, HooksRunInTheOrderOfAComponentsLife) {
    SceneObject& object = SceneObject::create("a");
    // Inactive before the component is added, so add() runs onCreate alone and onEnable has to
    // wait.
    object.setActive(false);
    object.add<Witness>();
    EXPECT_THAT(diary, ElementsAre("a create"));
    EXPECT_THAT(frame(), ElementsAre());

    // Enabling happens at once within setActive(), while onStart waits for the next step and comes
    // just before the first onStep.
    object.setActive(true);
    EXPECT_THAT(diary, ElementsAre("a enable"));
    EXPECT_THAT(frame(), ElementsAre("a start", "a step"));
    EXPECT_THAT(frame(), ElementsAre("a step"));

    object.destroy();
    // Destroying twice must not run the last hooks twice.
    object.destroy();
    EXPECT_THAT(frame(), ElementsAre("a disable", "a destroy"));
    EXPECT_THAT(frame(), ElementsAre());
}

TEST_F(SceneTest, StepsGoByClassOrderThenDepthThenAge) {
    SceneObject& parent = SceneObject::create("parent");
    SceneObject& child = SceneObject::create("child", &parent);
    SceneObject& late = SceneObject::create("late");
    // The child's Witness is added first and is therefore the older component. Depth outweighs
    // that at first; age decides only when both objects are equally high.
    child.add<Witness>();
    parent.add<Witness>();
    late.add<Driver>();
    // The first frame also holds the "start" lines, so it is run and ignored.
    frame();
    EXPECT_THAT(frame(), ElementsAre("late step", "parent step", "child step"));

    child.setParent(nullptr);  // now as high as its parent, and older
    EXPECT_THAT(frame(), ElementsAre("late step", "child step", "parent step"));
}

TEST_F(SceneTest, AnObjectMayDestroyItselfInItsOwnStep) {
    SceneObject& object = SceneObject::create("a");
    SceneObject& child = SceneObject::create("b", &object);
    // The child carries the Witness because Kamikaze writes no hooks down; what happens to the
    // child shows that the whole branch dies.
    const Ref<Witness> witness = child.add<Witness>();
    object.add<Kamikaze>();
    const Ref<SceneObject> reference = object;
    ASSERT_TRUE(reference && witness);

    // The parent steps first, being higher, so the child is already doomed when its turn comes:
    // neither "b start" nor "b step" may appear.
    EXPECT_THAT(frame(), ElementsAre("still here", "b disable", "b destroy"));
    EXPECT_FALSE(reference || witness);
    EXPECT_EQ(Scene::root().childCount(), 0);
}

TEST_F(SceneTest, NothingRunsAfterASecondSingletonDestroyedItself) {
    // The object destroys itself from onCreate, while add() is still running, so the following
    // frame meets an object that is already dead.
    SceneObject::create("second").add<Duplicate>();
    frame();
    EXPECT_THAT(diary, testing::Not(testing::Contains("second enable")));
    EXPECT_THAT(diary, testing::Not(testing::Contains("second step")));
}

TEST_F(SceneTest, LookUpsPassDeadObjectsByAtOnce) {
    SceneObject& parent = SceneObject::create("parent");
    SceneObject& first = SceneObject::create("twin", &parent);
    SceneObject& second = SceneObject::create("twin", &parent);
    second.add<Witness>();
    // No frame runs in this test, so both twins are only marked as dead; look-ups and counts must
    // leave them out without waiting for removeDead().
    first.destroy();
    EXPECT_EQ(parent.find("twin"), &second);
    EXPECT_EQ(parent.childCount(), 1);
    EXPECT_NE(parent.getBelow<Witness>(), nullptr);
    second.destroy();
    // Even the search that includes inactive objects must not return a dead one.
    EXPECT_EQ(parent.getBelow<Witness>(Search::InactiveToo), nullptr);
}

TEST_F(SceneTest, APooledObjectHandedOutAnewIsAnotherOneToOldReferences) {
    SceneObject& object = SceneObject::create("bullet");
    const Ref<Witness> before = object.add<Witness>();
    const Ref<SceneObject> objectBefore = object;
    const Ref<Driver> sibling = object.add<Driver>();
    // Renewing through one component ends the references to that component and to its object, but
    // not those to the Driver beside it.
    before->renew();
    EXPECT_FALSE(before || objectBefore);
    // The component itself lives on: a reference taken now is valid, while the one taken before
    // stays false.
    EXPECT_TRUE(Ref<Witness>(object.get<Witness>()));
    EXPECT_TRUE(sibling);
}

TEST_F(SceneTest, PartsOfAPooledObjectStillKnowItWhenItIsHandedOutAnew) {
    SceneObject& object = SceneObject::create("bullet");
    Witness& body = object.add<Witness>();
    // One Limb sits below the pooled object and one elsewhere, with the same references. Only the
    // inner one is part of what is handed out anew, so only its references may follow.
    Limb& inside = SceneObject::create("part", &object).add<Limb>();
    Limb& outside = SceneObject::create("other").add<Limb>();
    for (Limb* limb : {&inside, &outside}) {
        limb->body = body;
        limb->owner = object;
    }
    // Several lives, since references carried over once could still be lost at the next renewal.
    for (int life = 0; life < 3; ++life) {
        body.renew();
        EXPECT_EQ(inside.body, &body) << life;
        EXPECT_EQ(inside.owner, &object) << life;
        EXPECT_FALSE(outside.body || outside.owner);
    }
    // No frame follows, so both Limbs can still be read, and the inner references must turn false
    // at once.
    object.destroy();
    EXPECT_FALSE(inside.body || inside.owner);
}

TEST_F(SceneTest, NumbersOfAPooledObjectStayWhenItIsHandedOutAnew) {
    auto& ledger = SceneObject::create("bullet").add<Ledger>();
    // A copy made before the renewal; a reference would compare the array with itself.
    const auto entries = ledger.entries;
    ledger.renew();
    EXPECT_TRUE(ledger.entries == entries);
}

TEST_F(SceneTest, ReparentingKeepsThePlaceInTheWorld) {
    SceneObject& stretched = SceneObject::create("stretched");
    stretched.setLocalPosition({10, 0, 0});
    stretched.setLocalEuler({0, 90, 0});
    stretched.setLocalScale(2.0f);
    SceneObject& object = SceneObject::create("object");
    object.setPosition({1, 2, 3});
    object.setEuler({0, 30, 0});

    // The world placement stays, so the local one must change: under a parent with yaw 90 and
    // scale 2, a world yaw of 30 becomes a local -60 and a world scale of 1 a local 0.5.
    object.setParent(&stretched);
    EXPECT_LT(glm::distance(object.position(), Vec3(1, 2, 3)), 1e-4f);
    EXPECT_NEAR(object.euler().y, 30.0f, 1e-3f);
    EXPECT_LT(glm::distance(object.scale(), Vec3(1, 1, 1)), 1e-4f);

    // The parent moves by 10 along x and takes the object along, from x = 1 to x = 11. This shows
    // that it really hangs on the parent now.
    stretched.setPosition({20, 0, 0});
    EXPECT_LT(glm::distance(object.position(), Vec3(11, 2, 3)), 1e-4f);
}

TEST_F(SceneTest, WhatTurnsWithinAMirrorLooksWhereItSeemsTo) {
    SceneObject& mirror = SceneObject::create("mirror");
    mirror.setEuler({0, 40, 10});
    // One negative axis makes a mirror image, which no rotation can express, so a world rotation
    // cannot be had by simply multiplying the rotations down the tree.
    mirror.setLocalScale({-2, 2, 2});
    SceneObject& gun = SceneObject::create("gun", &mirror);
    gun.setLocalEuler({10, 30, 0});
    // The barrel goes through the whole transform, including scale and mirroring, and is therefore
    // twice as long as a unit vector. forward() has to agree with its direction.
    const Vec3 barrel = gun.world().direction({0, 0, 1});
    EXPECT_LT(glm::distance(gun.forward(), glm::normalize(barrel)), 1e-5f);

    SceneObject& other = SceneObject::create("other");
    other.setEuler({20, 200, 30});
    const Affine before = other.world();
    other.setParent(&mirror);
    // Compares all three axes of the basis, so a change of rotation, scale or handedness through
    // the new parent would show.
    for (int axis = 0; axis < 3; ++axis)
        EXPECT_LT(glm::distance(other.world().basis[axis], before.basis[axis]), 1e-5f) << axis;
    // Setting and reading a world angle must also agree below the mirror.
    other.setEuler({0, 90, 0});
    EXPECT_NEAR(other.euler().y, 90.0f, 1e-3f);
}

TEST(Space, IsLeftHandedWithYawFromForwardToRight) {
    EXPECT_LT(glm::distance(fromEuler({0, 90, 0}) * Vec3(0, 0, 1), Vec3(1, 0, 0)), 1e-5f);
    // A positive pitch looks down: forward tips from z towards negative y.
    EXPECT_LT(glm::distance(fromEuler({45, 0, 0}) * Vec3(0, 0, 1), Vec3(0, -0.7071f, 0.7071f)), 1e-4f);
    // At pitch 90 and 270 yaw and roll turn about the same axis, so different angles give the same
    // rotation. The rotations are compared for that reason, not the angles.
    for (const Vec3& angles :
         {Vec3(10, 200, 330), Vec3(350, 20, 40), Vec3(0, 0, 0), Vec3(90, 45, 0), Vec3(270, 45, 0)}) {
        const Quat rotation = fromEuler(angles);
        EXPECT_LT(angleBetween(rotation, fromEuler(toEuler(rotation))), 0.1f) << angles.x << " " << angles.y;
    }
    EXPECT_LT(angleBetween(lookRotation({1, 0, 0}), fromEuler({0, 90, 0})), 0.01f);
    // No direction can be looked along here, so the result is the identity rather than a division
    // by zero length.
    EXPECT_EQ(lookRotation({0, 0, 0}), Quat());
}

TEST(Space, TurnsTheShorterWayAndNotTooFar) {
    // The way may lead across zero: from 350 to 20 is 30 degrees, and a limit of 20 reaches 10;
    // back from 20 to 350 it reaches 0. A limit beyond the target, 120 for a turn of 90, stops at
    // the target.
    const struct {
        float from, to, most, reached;  // yaw
    } turns[] = {{0, 90, 30, 30}, {0, 90, 120, 90}, {350, 20, 20, 10}, {20, 350, 20, 0}, {45, 45, 10, 45}};
    for (const auto& [from, to, most, reached] : turns) {
        const Quat turned = turnTowards(fromEuler({0, from, 0}), fromEuler({0, to, 0}), most);
        EXPECT_LT(angleBetween(turned, fromEuler({0, reached, 0})), 0.2f) << from << " to " << to;
    }
}

namespace {

// Not a component, only a group of values: it is read from a child element, with its fields named
// in the same way as those of a component.
struct Wheel {
    float radius = 1.0f;
    void fields(Fields& f) { f("radius", radius); }
};

// Has one field of each kind that a template can fill: number, colour, references to an object and
// a component, lists, and another template.
struct Motor : Witness {
    float power = 5.0f;
    Color paint;
    Ref<SceneObject> gun;
    Ref<Witness> listener;
    std::vector<Wheel> wheels;
    std::vector<std::string> names;
    const Template* bullet = nullptr;
    bool gunWasThere = false;

    void onCreate() override {
        Witness::onCreate();
        // Looks at the reference during onCreate, so the test can tell whether it was joined
        // before the hook ran or only afterwards.
        gunWasThere = static_cast<bool>(gun);
    }
    // The strings are the names used in the XML. "wheel" is matched by child elements, one for
    // each entry of the list, the others by attributes. The message about an unknown field lists
    // the names in this order.
    void fields(Fields& f) override {
        f("power", power);
        f("paint", paint);
        f("gun", gun);
        f("listener", listener);
        f("wheel", wheels);
        f("names", names);
        f("bullet", bullet);
    }
};

struct TemplateTest : SceneTest {
    TemplateTest() {
        // Templates name components by these strings, so the classes must be registered before a
        // template is copied.
        Classes::add<Motor>("Motor");
        Classes::add<Witness>("Witness");
        folder = std::filesystem::temp_directory_path() / "template_test";
        std::filesystem::create_directories(folder);
        Resources::setFolder(folder);
        // The tests reuse names such as "base", so what an earlier test loaded must not answer for
        // the new file.
        Template::forgetAll();
    }
    ~TemplateTest() override { std::filesystem::remove_all(folder); }

    // The stream is a temporary and closes at the end of the statement, so the text is complete
    // before a template reads it. A folder within the name must exist already.
    void write(const std::string& name, const std::string& text) { std::ofstream(folder / (name + ".xml")) << text; }

    std::filesystem::path folder;
};

}  // namespace

TEST_F(TemplateTest, ACopyIsDeepFilledAndJoinedBeforeItsHooksRun) {
    write("bullet", R"(<object/>)");
    write("tank", R"(
        <object name="tank" layer="units" position="5 0 0">
          <Motor power="7.5" paint="#ff8000" gun="tower/gun" listener="tower" names="a, b" bullet="bullet">
            <wheel radius="2"/> <wheel/>
          </Motor>
          <object name="tower"> <Witness/> <object name="gun" active="false"/> </object>
        </object>)");
    LogCapture log;
    // Two copies, because with one alone a reference into the template or into another copy could
    // go unnoticed.
    SceneObject& first = Template::named("tank").copy();
    SceneObject& second = Template::named("tank").copy();
    EXPECT_THAT(log.texts(LogLevel::Error), ElementsAre());

    Motor& motor = *second.get<Motor>();
    EXPECT_TRUE(motor.gunWasThere);
    // The path "tower/gun" leads to the gun of this very copy, which find() reaches although it is
    // a grandchild and inactive.
    EXPECT_EQ(motor.gun, second.find("gun"));
    EXPECT_NE(motor.gun, first.find("gun"));
    // The attribute names an object, but the field wants a Witness, so the reference is to the
    // Witness on the tower.
    EXPECT_EQ(motor.listener->object().name(), "tower");
    EXPECT_FLOAT_EQ(motor.power, 7.5f);
    // The middle pair of ff8000 is hexadecimal 80, which is 128 of 255.
    EXPECT_FLOAT_EQ(motor.paint.g, 128.0f / 255.0f);
    ASSERT_EQ(motor.wheels.size(), 2u);
    EXPECT_FLOAT_EQ(motor.wheels[0].radius, 2.0f);
    EXPECT_THAT(motor.names, ElementsAre("a", "b"));
    EXPECT_EQ(motor.bullet->name(), "bullet");
    EXPECT_EQ(second.find("tower")->layer(), Layer("units"));
    EXPECT_EQ(second.position(), Vec3(5, 0, 0));
}

TEST_F(TemplateTest, AVariantReplacesWhatItNames) {
    write("base", R"(<object name="base"> <Motor power="1" paint="1 0 0"/>
                       <object name="left"> <Motor/> </object> <object name="right" position="1 0 0"> <Motor/> </object>
                       </object>)");
    // Components are matched by class and children by name. What the variant does not mention,
    // such as the paint or the position of "right", comes from the base.
    write("variant", R"(<object name="variant" from="base"> <Motor power="2"/>
                          <object name="left" remove="true"/> <object name="right" scale="3 3 3"> <Motor remove="true"/> </object>
                          </object>)");
    SceneObject& object = Template::named("variant").copy();
    EXPECT_EQ(object.name(), "variant");
    EXPECT_FLOAT_EQ(object.get<Motor>()->power, 2.0f);
    EXPECT_EQ(object.get<Motor>()->paint, (Color{1, 0, 0, 1}));
    EXPECT_EQ(object.find("left"), nullptr);
    EXPECT_EQ(object.find("right")->localPosition(), Vec3(1, 0, 0));
    EXPECT_EQ(object.find("right")->localScale(), Vec3(3, 3, 3));
    // The removal concerns this Motor alone; the one on the root is still there with its new
    // power.
    EXPECT_EQ(object.find("right")->get<Motor>(), nullptr);
}

TEST_F(TemplateTest, AVariantAddsOnlyWhatItCallsNew) {
    write("base", R"(<object> <object name="leg"/> <object name="leg"/> </object>)");
    // Both flags say add, so they become two children in spite of their equal names. The Motors
    // and the foot do not say it and still raise no error: the base has no Motor, and its legs
    // have no children.
    write("variant", R"(<object from="base"> <object name="flag" add="true"/> <object name="flag" add="true"/>
                        <object name="leg"> <object name="foot"/> </object> <Motor/> <Motor/> </object>)");
    LogCapture log;
    EXPECT_EQ(Template::named("base").copy().childCount(), 2);
    const SceneObject& variant = Template::named("variant").copy();
    // Two inherited legs and two flags; the foot is below a leg and does not count here.
    EXPECT_EQ(variant.childCount(), 4);
    EXPECT_THAT(variant.getAll<Motor>(), SizeIs(2));
    EXPECT_THAT(log.texts(LogLevel::Error), ElementsAre());
}

TEST_F(TemplateTest, MistakesInAVariantAreNamedWithTheirPlace) {
    // The Motor stands on the second line and holds two mistakes. They are reported as the base's
    // own, even though only the variant is copied.
    write("base", "<object>\n<Motor power='much' speed='1'/>\n<object name='body'/> <object name='gun'/> </object>");
    const struct {
        const char *text, *message;
    } cases[] = {
        {"<Motor\npaint='2'/>", "base:2: power of Motor is \"much\"; expected a number"},
        {"<Motor/>", "base:2: Motor has no field 'speed'"},
        {"<Motor paint='2'/>", "variant:2: paint of Motor is \"2\""},
        {"<Motor pwer='2'/>", "variant:2: Motor has no field 'pwer'"},
        {"<object name='bodi' scale='2 2 2'/>",
         "variant:2: 'bodi' is not among the inherited children (body, gun); a new one says add=\"true\""},
        {"<object name='bodi' remove='true'/>", "variant:2: 'bodi' is not among the inherited children"},
        {"<object name='body' remove='yes'/>", "variant:2: remove is \"yes\"; expected true or false"},
        {"<object name='body' remove='true' scale='2 2 2'/>", "variant:2: 'body' is removed, so nothing else counts"},
        {"<object name='body'>gun</object>", "variant:2: an object reads no text, but has \"gun\""},
    };
    for (const auto& [text, message] : cases) {
        write("variant", fmt::format("<object from='base'>\n{}\n</object>", text));
        // Both files are read anew for each case, so the mistakes of the base are reported again
        // too.
        Template::forgetAll();
        // A fresh capture for each case, so a message from an earlier one cannot satisfy it.
        LogCapture log;
        Template::named("variant").copy();
        EXPECT_TRUE(log.has(message)) << text << "\ngave " << testing::PrintToString(log.texts(LogLevel::Error));
    }
}

TEST_F(TemplateTest, MistakesAreNamedWithTheirPlace) {
    std::string deep = "<object>\n";
    for (int depth = 0; depth < 60'000; ++depth) deep += "<object>";
    // One closing tag more than the loop above opened, for the outermost object. The text is well
    // formed, so its depth is the only thing to complain about.
    for (int depth = 0; depth <= 60'000; ++depth) deep += "</object>";
    const struct {
        std::string text;
        const char* message;
    } cases[] = {
        {deep, "bad:2: elements are nested too deep"},
        {"<object name='a' name='b'/>", "bad:1: name is given twice"},
        {"<object>\n<Motor power=\"much\"/></object>", "bad:2: power of Motor is \"much\"; expected a number"},
        {"<object><Motor pwer=\"1\"/></object>", "bad:1: Motor has no field 'pwer'; it has power, paint"},
        {"<object>\n\n<Engine/></object>", "bad:3: there is no component class 'Engine'"},
        {"<object><Motor gun=\"nose\"/></object>", "expected the name or path of an object in this template"},
        {"<object colour=\"red\"/>", "bad:1: an object has no 'colour'"},
        {"<objekt/>", "bad:1: a template is an <object>, not <objekt>"},
        {"<object>\n<broken", "bad:2: "},
        {"<object from=\"nowhere\"/>", "there is no template 'nowhere'"},
    };
    for (const auto& [text, message] : cases) {
        write("bad", text);
        Template::forgetAll();
        LogCapture log;
        // Copying must come to an end with a message even for text that is no XML at all.
        Template::named("bad").copy();
        EXPECT_TRUE(log.has(message)) << text << "\ngave " << testing::PrintToString(log.texts(LogLevel::Error));
    }
}

TEST_F(TemplateTest, WhatIsMissingOrBrokenIsSeen) {
    std::filesystem::create_directories(folder / "templates");
    // This template takes the place of one that cannot be had; its child "loud box" gives it away
    // in the copy.
    write("templates/missing", R"(<object> <object name="loud box"/> </object>)");
    write("broken", "<object");
    LogCapture log;
    for (const char* name : {"nowhere", "broken"}) {
        SceneObject& object = Template::named(name).copy();
        // The substitute carries the name that was asked for, which tells which template is at
        // fault.
        EXPECT_EQ(object.name(), name);
        EXPECT_NE(object.find("loud box"), nullptr) << name;
    }
    EXPECT_THAT(log.texts(LogLevel::Error), SizeIs(2));
}

TEST_F(TemplateTest, LoadingASceneKeepsOnlyWhatWasToBeKept) {
    std::filesystem::create_directories(folder / "scenes");
    write("scenes/1", R"(<object name="hall"> <object name="lamp"/> </object>)");
    // When the load destroys "old", its Testator creates an heirloom, which has to vanish with the
    // old scene.
    SceneObject::create("old").add<Testator>();
    SceneObject& driver = SceneObject::create("driver");
    Scene::keep(driver);
    // Renewed after keep(), since an object must stay kept although old references to it have
    // ended.
    driver.add<Witness>().renew();
    int heard = -1;
    Scene::onLoaded([&](int number) { heard = number; });

    Scene::load(1);
    // load() only asks for the scene; the old objects stay until loadPending(), so a hook may call
    // it without losing the ground under it.
    EXPECT_NE(Scene::root().find("old"), nullptr);
    Scene::loadPending();
    EXPECT_EQ(heard, 1);
    EXPECT_EQ(Scene::root().find("old"), nullptr);
    EXPECT_EQ(Scene::root().find("heirloom"), nullptr);
    EXPECT_NE(Scene::root().find("driver"), nullptr);
    EXPECT_NE(Scene::root().find("lamp"), nullptr);
}

TEST(TimeScale, IsAProductWhoseFactorsHaveOneOwnerEach) {
    TimeScaleFactor driver("driver");
    driver.set(4.0f);
    {
        TimeScaleFactor overlay("overlay");
        overlay.set(0.0f);
        // Replaces the driver's own factor instead of adding one: 2 times 0 is 0. Once the
        // overlay's factor ends with its block, 2 is left, not 8.
        driver.set(2.0f);
        EXPECT_FLOAT_EQ(Time::scale(), 0.0f);
    }
    EXPECT_FLOAT_EQ(Time::scale(), 2.0f);
    // Half a second at scale 2 gives a delta of 1, while the unscaled delta stays 0.5.
    Time::advance(0.5);
    EXPECT_FLOAT_EQ(Time::delta(), 1.0f);
    EXPECT_FLOAT_EQ(Time::unscaledDelta(), 0.5f);
}
