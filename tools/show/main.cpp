// show TEMPLATE PICTURE.png [SECONDS [MATERIAL]]: how a template looks after some time, from three sides and as in a
// battle; in its own materials, or all in another.
#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <fmt/format.h>

#include "engine/log/Log.h"
#include "engine/models/ShapeModel.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "show/Studio.h"

namespace {

constexpr int width = 1600, height = 700;
constexpr int stripHeight = 220;  // below it, as small as in a battle: a unit is a pixel

Bounds boundsOf(const SceneObject& object) {
    Bounds bounds;
    for (const MeshRenderer* renderer : object.getAllBelow<MeshRenderer>()) bounds.add(renderer->bounds());
    if (bounds.isEmpty()) bounds.add(Bounds{Vec3(-60, 0, -60), Vec3(60, 120, 60)});  // it flies and burns
    return bounds;
}

void addGround(float size) {
    const auto mesh = Mesh::create();
    mesh->setVertices(
        std::array{Vec3(-size, 0, size), Vec3(size, 0, size), Vec3(-size, 0, -size), Vec3(size, 0, -size)});
    mesh->setTriangles(quadTriangles);
    mesh->setColor({0.50f, 0.44f, 0.38f, 1.0f});
    MeshRenderer& ground = SceneObject::create("ground").add<MeshRenderer>();
    ground.mesh = mesh;
    ground.material = Material::create("ground", "Custom/Ground");
    ground.receivesShadows = true;
}

// Rows of copies, each turned a little further than the last.
void addCopies(const Template& shown, int count, float distance, float firstYaw, float yawStep, float z) {
    for (int index = 0; index < count; ++index) {
        SceneObject& copy = shown.copy();
        // Centres the row on x = 0: three copies 100 apart stand at -100, 0 and 100.
        copy.setPosition({(static_cast<float>(index) - static_cast<float>(count - 1) * 0.5f) * distance, 0, z});
        copy.setEuler({0, firstYaw + yawStep * static_cast<float>(index), 0});
    }
}

Image pictureFrom(Vec3 eye, Vec3 middle, float fieldOfView, int pictureHeight) {
    Camera& camera = SceneObject::create("camera").add<Camera>();
    camera.fieldOfView = fieldOfView;
    // Both planes grow with the distance, so tiny and huge templates fit between them: from 3000
    // away they are at 300 and 30000.
    camera.nearPlane = glm::length(middle - eye) * 0.1f;
    camera.farPlane = glm::length(middle - eye) * 10.0f;
    camera.background = {0.30f, 0.33f, 0.40f, 1.0f};
    camera.object().setPosition(eye);
    camera.object().lookAt(middle);
    return studio::takePicture(camera, width, pictureHeight);
}

// A picture needs nothing of what units, towers and buttons do in a battle.
void report(const std::vector<LogCapture::Message>& messages) {
    for (const auto& [level, text] : messages)
        if (text.find("no component class 'GE_") == std::string::npos &&
            text.find("no component class 'UIO_") == std::string::npos)
            writeLog(level, text);
}

// Goes in steps of a sixtieth of a second. As the comparison includes the end, 0 seconds still
// give one step, so each object is stepped before it is measured or drawn.
void letPass(float seconds) {
    constexpr float frame = 1.0f / 60.0f;
    for (float passed = 0.0f; passed <= seconds; passed += frame) {
        Time::advance(frame);
        Scene::step();
        Scene::removeDead();
    }
}

}  // namespace

int main(int argumentCount, char** arguments) {
    char* afterSeconds = nullptr;
    const float seconds = argumentCount > 3 ? std::strtof(arguments[3], &afterSeconds) : 0.0f;
    // strtof leaves afterSeconds at the first letter it could not read, so "2s" is refused.
    // Without that argument the pointer stays null.
    if (argumentCount < 3 || argumentCount > 5 || (afterSeconds && *afterSeconds)) {
        fmt::print(
            "usage: show TEMPLATE PICTURE.png [SECONDS [MATERIAL]], such as show templates/demo/crab crab.png\n");
        return 2;
    }
    const Template* shown = nullptr;
    Ref<SceneObject> measured;
    std::vector<LogCapture::Message> mistakes;
    {
        const LogCapture log;
        shown = studio::open(arguments[1]);
        if (shown) measured = shown->copy();
        mistakes = log.messages();
    }
    // Called after the capture has ended, so that the messages kept reach the log itself.
    report(mistakes);
    if (!shown) return 1;

    letPass(seconds);  // it may have unfolded by then
    // The copy may have removed itself while the time passed; the Ref is then empty and a box of
    // 120 units stands in for it.
    const Bounds bounds = measured ? boundsOf(*measured) : Bounds{Vec3(-60, 0, -60), Vec3(60, 120, 60)};
    const Vec3 extent = bounds.size();
    const float size = std::max(glm::length(extent), 1.0f);
    // The size is the diagonal: 400 by 300 by 500 gives about 707 and counts as a scene.
    const bool isScene = size > 700.0f;  // several things together: they are seen once, as the player sees them
    Scene::reset();
    // The second row stands 100 sizes behind the first, out of its picture, and the ground reaches
    // twice as far to lie under both.
    const float farAway = size * 100.0f;
    studio::addSun();
    addGround(farAway * 2.0f);
    {
        const LogCapture repeated;  // the copy that was measured has told its mistakes
        if (isScene) {
            addCopies(*shown, 1, 0.0f, 0.0f, 0.0f, 0.0f);
            addCopies(*shown, 1, 0.0f, 0.0f, 0.0f, farAway);
        } else {
            // The copies are turned by 205, 140 and 75 degrees.
            addCopies(*shown, 3, size * 0.95f, 205.0f, -65.0f, 0.0f);
            const float place = std::max({170.0f, extent.x, extent.z});  // of one in the lower row
            // At the least place of 170, 1600 / 170 gives 9 copies, and 9 steps of 40 degrees make
            // a full turn. Something wider than the picture would give 0, hence the max.
            addCopies(*shown, std::max(1, static_cast<int>(width / place)), place, 180.0f, 40.0f, farAway);
        }
    }

    // Changes the models that exist now, before any time passes for them.
    if (argumentCount > 4)
        for (ShapeModel* model : Scene::findAll<ShapeModel>()) model->material = Material::named(arguments[4]);

    letPass(seconds);

    // The three copies stand around x = 0 and z = 0 by their origins, so only the height of the
    // measured centre counts for them.
    const Vec3 center = isScene ? bounds.center() : Vec3(0, bounds.center().y, 0);
    const Vec3 middle = center - Vec3(0, extent.y * 0.05f, 0);
    Image picture = isScene ? pictureFrom(middle + Vec3(0, 4, -4) * size, middle, 4.8f, height)
                            : pictureFrom(middle + Vec3(0, 1.8f, -3.8f) * size, middle, 19.0f, height);
    const Vec3 battle = center + Vec3(0, 0, farAway);
    const float distance = 3000.0f, unitsHigh = static_cast<float>(stripHeight);
    // Makes one unit one pixel: 2 * atan(110 / 3000) is about 4.2 degrees, which shows 220 units
    // at a distance of 3000 on 220 rows. The factor 0.7071 below gives the slanting offset just
    // that length.
    const float fieldOfView = 2.0f * std::atan(unitsHigh * 0.5f / distance) * degreesPerRadian;
    const Image strip = pictureFrom(battle + Vec3(0, 1, -1) * (distance * 0.7071f), battle, fieldOfView, stripHeight);
    // Both pictures are 1600 wide, so appending the pixels adds whole rows: 700 + 220 = 920.
    picture.height += strip.height;
    picture.pixels.insert(picture.pixels.end(), strip.pixels.begin(), strip.pixels.end());
    // Read after the strip, the last frame drawn, so the counts are those of the lower row.
    const Renderer::FrameCounts& counts = Renderer::counts();
    fmt::print("the lower row took {} draw calls and {} particles\n", counts.drawCalls, counts.quads);
    return studio::close(arguments[2], picture);
}
