// level TEMPLATE PICTURE.png [X Z ZOOM]: the whole level with its marks and, beside it, what the player sees first, or
// around another spot.
#include <fmt/format.h>

#include "LevelMarks.h"
#include "engine/render/Renderer.h"
#include "engine/resources/Xml.h"
#include "gamedata/levels/GroundShapes.h"
#include "show/Studio.h"

namespace {

// Both pictures are taken at this height, because sideBySide joins them row by row.
constexpr int pictureHeight = 1000;

std::vector<MeshRenderer*> tilesOf(const GE_LevelArrangement& level) {
    std::vector<MeshRenderer*> tiles;
    for (const auto* list : {&level.groundList, &level.extraGroundList})
        for (const Ref<MeshRenderer>& tile : *list) tiles.push_back(tile.get());
    return tiles;
}

// As in the battle: all that lies flat is painted into the tiles' own pictures, and goes.
void paintGround(const GE_LevelArrangement& level) {
    SceneObject& painting =
        Template::named(level.groundTexture == GROUND_TEXTURE::horror ? "templates/ground/horror"
                                                                      : "templates/ground/steamCrust")
            .copy();
    // This moves the painting 707 units straight along the line of sight of the cameras below.
    // They are orthographic, so it appears where it would at the origin, but behind whatever lies
    // on the ground.
    painting.setPosition({0, -500, 500});
    for (MeshRenderer* tile : tilesOf(level)) {
        Camera& camera = SceneObject::create("painter").add<Camera>();
        camera.orthographic = true;
        camera.orthographicSize = 512.0f;
        camera.farPlane = 3000.0f;
        camera.clear = CameraClear::Nothing;
        camera.layers = {"groundDecals"};
        camera.target = Texture::target("tile", 1024, 1024);
        // As far back as up, and tilted by 45 degrees, the camera has the tile in the middle of
        // its picture, about 1414 units away and so well before the far plane.
        camera.object().setPosition(tile->object().position() + Vec3(0, 1000, -1000));
        camera.object().setEuler({45, 0, 0});
        camera.render();
        tile->material = Material::create("tile", "Custom/Ground");
        // The tile's material takes over the finished picture before the camera that painted it is
        // destroyed.
        tile->material->setTexture("_MainTex", camera.target);
        camera.object().destroy();
    }
    // Both may go only after the last tile, since each tile's camera has to see them.
    painting.destroy();
    if (level.groundDecalsContainer) level.groundDecalsContainer->destroy();
}

// Looks down at the target at 45 degrees. The two factors of 0.7071 make the offset exactly as
// long as the distance, and the planes grow with it, so the target is between them at any positive
// distance.
Camera& addCamera(Vec3 target, float distance) {
    Camera& camera = SceneObject::create("camera").add<Camera>();
    camera.nearPlane = distance * 0.1f;
    camera.farPlane = distance * 3.0f;
    camera.background = {0.1f, 0.1f, 0.12f, 1.0f};
    camera.object().setPosition(target + Vec3(0, 0.7071f, -0.7071f) * distance);
    camera.object().setEuler({45, 0, 0});
    return camera;
}

// The battle's camera, but for the turn that it takes near the edges.
Camera& addPlayer(const GE_LevelArrangement& level, Vec3 target, float zoom) {
    const float range = level.groundConfig == GROUND_CONFIG_PROFILE::small2x2 ? 3170.0f : 4200.0f;
    // The factor 1.4142 turns a height into the distance along the slope. Zoom 1 puts the camera
    // 1000 above the target, 1414 away, with a field of view of 17.5 degrees; zoom 0 on small2x2
    // puts it 4170 above, 5897 away, with 10 degrees.
    Camera& camera = addCamera(target, (1000.0f + range * (1.0f - zoom)) * 1.4142f);
    camera.fieldOfView = 10.0f + 7.5f * zoom * zoom * zoom;
    return camera;
}

// Appends one row of the left picture, then the same row of the right one, with four values to a
// pixel. The right picture must have at least as many rows as the left, or the copy would run past
// its end.
Image sideBySide(const Image& left, const Image& right) {
    Image both{.width = left.width + right.width, .height = left.height};
    for (int row = 0; row < left.height; ++row)
        for (const Image* part : {&left, &right}) {
            const auto begin = part->pixels.begin() + std::ptrdiff_t{4} * part->width * row;
            both.pixels.insert(both.pixels.end(), begin, begin + std::ptrdiff_t{4} * part->width);
        }
    return both;
}

}  // namespace

int main(int argumentCount, char** arguments) {
    std::vector<float> spot;  // x, z and zoom
    // What is no number is left out here, and the count below then gives it away: "100 x 0.5"
    // yields two numbers for three arguments and ends with the usage.
    for (int index = 3; index < argumentCount; ++index)
        if (const auto number = parseFloat(arguments[index])) spot.push_back(*number);
    if ((argumentCount != 3 && argumentCount != 6) || std::ssize(spot) != argumentCount - 3) {
        fmt::print(
            "usage: level TEMPLATE PICTURE.png [X Z ZOOM], such as level Levels/steamCrust/tutorial tutorial.png\n");
        return 2;
    }
    const Template* shown = studio::open(arguments[1]);
    if (!shown) return 1;

    const auto* level = shown->copy().get<GE_LevelArrangement>();
    if (!level) {
        fmt::print("{} is no level\n", arguments[1]);
        return 1;
    }
    studio::addSun();
    paintGround(*level);

    Vec3 target = level->initialCameraTarget ? level->initialCameraTarget->position() : Vec3(0.0f);
    float zoom = level->initialCameraZoom;
    if (!spot.empty()) {
        target = {spot[0], 0, spot[1]};
        zoom = spot[2];
    }
    // Taken after the ground is painted but before drawMarks, as the marks would stay in the
    // player's view. The width comes to 1777, since the division drops the fraction.
    const Image first = studio::takePicture(addPlayer(*level, target, zoom), pictureHeight * 16 / 9, pictureHeight);
    fmt::print("the view took {} draw calls\n", Renderer::counts().drawCalls);

    drawMarks(*level);
    Bounds ground;
    // The tiles' positions are taken as their middles, so the bounds grow by half a tile on either
    // side. The extra ground does not count towards them.
    const Vec3 halfTile(groundTileSize.x * 0.5f, 0, groundTileSize.y * 0.5f);
    for (const Ref<MeshRenderer>& tile : level->groundList) {
        ground.add(tile->object().position() - halfTile);
        ground.add(tile->object().position() + halfTile);
    }
    Camera& whole = addCamera(ground.center(), 6000.0f);
    whole.orthographic = true;
    // Seen at 45 degrees, the depth of the ground shrinks to 0.7071 of itself. The size is 0.53 of
    // that instead of a plain half, which leaves a narrow margin. Ground of 3000 by 3000 makes a
    // picture of 1414 by 1000.
    whole.orthographicSize = ground.size().z * 0.7071f * 0.53f;
    const float width = ground.size().x / (ground.size().z * 0.7071f);
    const Image map = studio::takePicture(whole, static_cast<int>(width * pictureHeight), pictureHeight);

    return studio::close(arguments[2], sideBySide(map, first));
}
