/*
 * Builds ShapeModels from XML and checks their meshes, colours and the errors they log.
 * Models::make() reads a single piece of XML directly, while ModelVariants writes files into a
 * folder of its own and goes through Template, so that one object can inherit from another. Paints
 * and templates are remembered outside the scene, so whoever changes the folder must also have
 * them forgotten. The log is captured from the start of each test, which lets the tests compare
 * complete lists of errors.
 */
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/log/Log.h"
#include "engine/models/ShapeModel.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Classes.h"
#include "engine/scene/Fields.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"

namespace {

// The models built here use the paints of the game's own content, such as brass, steel and danger.
class Models : public testing::Test {
protected:
    Models() { Resources::setFolder(SOURCE_DIR "/content"); }
    ~Models() override { Scene::reset(); }

    // The text must be well-formed, since the parsed element is used unchecked. The name "crate"
    // is what the messages put before the line number. The model belongs to the scene, so the
    // reference holds only until Scene::reset().
    static ShapeModel& make(std::string_view text) {
        const std::optional<XmlElement> element = parseXml(text, "crate");
        SceneObject& object = SceneObject::create("crate");
        ShapeModel& model = object.add<ShapeModel>();
        Fields fields(*element, "crate", object, object);
        model.fields(fields);
        // Comes after fields(), which asks for the attributes it knows; only what nobody asked for
        // is unknown.
        fields.reportUnknown("ShapeModel");
        return model;
    }

    LogCapture log;
};

// The bounds are compared with some slack, because turned and scaled corners are not exact.
void expectBounds(const Mesh& mesh, Vec3 low, Vec3 high) {
    for (int axis = 0; axis < 3; ++axis) {
        EXPECT_NEAR(mesh.bounds().low[axis], low[axis], 0.01f) << axis;
        EXPECT_NEAR(mesh.bounds().high[axis], high[axis], 0.01f) << axis;
    }
}

TEST_F(Models, ShapesAreCopiedAroundAndSideways) {
    // A box 2 wide at x = 10 reaches from 9 to 11; its mirror image adds -11 to -9, while y and z
    // stay as they are.
    expectBounds(*make(R"(<ShapeModel><box size="2 2 2" at="10 1 5" mirror="true"/></ShapeModel>)").mesh, {-11, 0, 4},
                 {11, 2, 6});
    // Four copies stand a quarter turn apart around the y axis, so a box at z = 10 also reaches 11
    // along x.
    expectBounds(*make(R"(<ShapeModel><box size="2 2 2" at="0 1 10" ring="4"/></ShapeModel>)").mesh, {-11, 0, -11},
                 {11, 2, 11});
    // The box spans 2 to 4 in x, which the group doubles to 4 to 8 and then mirrors. In y, -1 to 1
    // becomes -2 to 2 and is lifted by 5 to 3 to 7.
    expectBounds(
        *make(
             R"(<ShapeModel><group at="0 5 0" scale="2 2 2" mirror="true"><box size="2 2 2" at="3 0 0"/></group></ShapeModel>)")
             .mesh,
        {-8, 3, -2}, {8, 7, 2});
}

TEST_F(Models, PaintIsInheritedAndCanBeExchanged) {
    // The first box takes the paint of the model, the second names its own; the braces are filled
    // with the repaint under test.
    constexpr const char* boxes = R"(<ShapeModel paint="brass" repaint="{}"><box/><box paint="danger"/></ShapeModel>)";
    const auto colorsOf = [&](std::string_view repaint) {
        const auto mesh = make(fmt::format(fmt::runtime(boxes), repaint)).mesh;
        // The first colour belongs to the first box and the last to the second, as long as the
        // mesh keeps the shapes in their written order.
        return std::pair(mesh->colors().front(), mesh->colors().back());
    };
    const auto [brass, danger] = colorsOf("");
    const auto [other, same] = colorsOf("brass=steel");
    EXPECT_GT(brass.r, brass.b);
    EXPECT_LT(other.r, other.b) << "steel is blue";
    EXPECT_EQ(danger, same);
}

// A crab with a shell, and a leg on an object of its own.
class ModelVariants : public Models {
protected:
    ModelVariants() {
        // The templates look up components by name, so the class must be registered before one is
        // read.
        Classes::add<ShapeModel>("ShapeModel");
        std::filesystem::create_directories(folder);
        // Replaces the content folder that the base class has just set.
        Resources::setFolder(folder);
        write("models/paints", R"(<paints> <paint name="brass" color="1 0.8 0"/> <paint name="red" color="1 0 0"/>
                                  <paint name="blue" color="0 0 1"/> </paints>)");
        write("crab", R"(<object> <ShapeModel paint="brass"> <ball size="8 8 8"/> </ShapeModel>
                           <object name="leg"> <ShapeModel> <box paint="brass"/> </ShapeModel> </object> </object>)");
        // What earlier tests have read would otherwise be used instead of the files just written.
        ModelReader::forgetPaints();
        Template::forgetAll();
    }
    ~ModelVariants() override {
        std::filesystem::remove_all(folder);
        // The tests that use the real content must not find the three paints of this folder.
        ModelReader::forgetPaints();
        Template::forgetAll();
    }

    void write(const std::string& name, std::string_view text) const {
        std::filesystem::create_directories((folder / name).parent_path());
        // The stream is a temporary and closes at the end of the statement, so the file is
        // complete before anyone reads it.
        std::ofstream(folder / (name + ".xml")) << text;
    }
    SceneObject& variant(std::string_view text) const {
        write("variant", text);
        // Each variant has the same name, so without this a second one would be a copy of the
        // first. Objects copied earlier stay in the scene.
        Template::forgetAll();
        return Template::named("variant").copy();
    }

    std::filesystem::path folder = std::filesystem::temp_directory_path() / "model_variants_test";
};

TEST_F(ModelVariants, NewShapesJoinInheritedOnes) {
    const ShapeModel& model =
        *variant(R"(<object from="crab"> <ShapeModel> <ball size="2 2 2" at="0 9 0"/> </ShapeModel>
                                          </object>)")
             .get<ShapeModel>();
    // The low end comes from the inherited ball, 8 high around 0, and the high end from the new
    // one: 9 + 1 = 10.
    EXPECT_NEAR(model.mesh->bounds().low.y, -4.0f, 0.01f);
    EXPECT_NEAR(model.mesh->bounds().high.y, 10.0f, 0.01f);
    EXPECT_THAT(log.texts(LogLevel::Error), testing::ElementsAre());
}

TEST_F(ModelVariants, RepaintReachesAllParts) {
    const auto colorOf = [](const SceneObject& object) { return object.get<ShapeModel>()->mesh->colors().front(); };
    const SceneObject& red = variant(R"(<object from="crab"> <ShapeModel repaint="brass=red"/> </object>)");
    EXPECT_LT(colorOf(red).g, 0.1f);
    // The leg has a model of its own with no repaint; it gets the one of the object above it.
    // Brass has a green of 0.8 and red has none, so the limit tells them apart.
    EXPECT_LT(colorOf(*red.find("leg")).g, 0.1f);
    const SceneObject& mixed = variant(R"(<object from="crab"> <ShapeModel repaint="brass=red"/>
                                          <object name="leg"> <ShapeModel repaint="brass=blue"/> </object> </object>)");
    EXPECT_GT(colorOf(mixed).r, 0.5f);
    EXPECT_GT(colorOf(*mixed.find("leg")).b, 0.5f) << "the nearer one wins";
    EXPECT_THAT(log.texts(LogLevel::Error), testing::ElementsAre());
}

TEST_F(ModelVariants, ErrorsNameTheFileThatMadeThem) {
    // Overwrites the crab of the fixture; variant() then has the old one forgotten.
    write("crab", "<object>\n<ShapeModel> <bax/> <ball paint='brass'/> </ShapeModel>\n</object>");
    variant("<object from='crab'>\n\n<ShapeModel repaint='gold=red, brass=gold'>\n<boll/> </ShapeModel> </object>");
    // An inherited shape is reported with its own file and line, the repaint with the file that
    // asks for it. The order of the four messages doesn't matter.
    EXPECT_THAT(log.texts(LogLevel::Error),
                testing::UnorderedElementsAre(testing::StartsWith("crab:2: there is no shape <bax>"),
                                              testing::StartsWith("variant:4: there is no shape <boll>"),
                                              R"(variant:3: repaint: the model has no "gold"; it has brass)",
                                              R"(variant:3: repaint: "brass" becomes "gold", which is no paint)"));
}

TEST_F(Models, EqualOnesShareTheirMesh) {
    const std::string crate = R"(<ShapeModel><box size="9 9 9"/></ShapeModel>)";
    // Compares pointers, not contents: two models from equal text hold the very same mesh.
    EXPECT_EQ(make(crate).mesh, make(crate).mesh);
    EXPECT_NE(make(crate).mesh, make(R"(<ShapeModel><box size="9 9 8"/></ShapeModel>)").mesh);
}

TEST_F(Models, StayInMemoryUntilTheLevelEnds) {
    const auto makeAndForget = [&] {
        ShapeModel& model = make(R"(<ShapeModel><box size="1 2 3"/></ShapeModel>)");
        // A weak pointer watches the mesh without keeping it alive. It is taken before the reset,
        // which destroys the model.
        const std::weak_ptr<const Mesh> mesh = model.mesh;
        Scene::reset();
        return mesh;
    };
    EXPECT_TRUE(makeAndForget().expired());
    Resources::keepAll(true);
    // The first mesh is gone, so this one is built anew and then held by Resources after its model
    // has ended.
    const std::weak_ptr<const Mesh> kept = makeAndForget();
    EXPECT_FALSE(kept.expired());
    Resources::keepAll(false);
    EXPECT_TRUE(kept.expired());
}

TEST_F(Models, MistakesNameTheirLine) {
    // Each mistake stands on a line of its own and reading goes on after it, so one pass reports
    // all five, in the order of the lines.
    make(
        "<ShapeModel>\n<box size='4 4'/>\n<bax/>\n<ball sise='3' ring='3'/>\n<box paint='braz'/>\n<part "
        "from='models/none'/></ShapeModel>");
    EXPECT_THAT(
        log.texts(LogLevel::Error),
        testing::ElementsAre(R"(crate:2: size is "4 4"; expected three numbers)",
                             testing::StartsWith("crate:3: there is no shape <bax>"),
                             R"(crate:4: <ball> has no "sise")", "crate:5: there is no paint 'braz' in models/paints",
                             testing::StartsWith("crate:6: there is no part 'models/none'")));
}

}  // namespace
