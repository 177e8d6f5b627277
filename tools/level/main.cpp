// level TEMPLATE PICTURE.png: the whole level with its marks and, beside it, what the player sees first.
#include <fmt/format.h>

#include "LevelMarks.h"
#include "show/Studio.h"

namespace {

constexpr int pictureHeight = 1000;

// The ground's tiles get their looks in the battle; here the painting itself lies below everything, as it does there
// while it is painted.
void showGround(const GE_LevelArrangement& level) {
    for (const auto* list : {&level.groundList, &level.extraGroundList})
        for (const Ref<MeshRenderer>& tile : *list) tile->setEnabled(false);
    const std::string path =
        fmt::format("templates/ground/{}", level.groundTexture == GROUND_TEXTURE::horror ? "horror" : "steamCrust");
    if (Template::exists(path)) Template::named(path).copy().setPosition({0, -500, 500});
}

Camera& addCamera(Vec3 target, float distance) {
    Camera& camera = SceneObject::create("camera").add<Camera>();
    camera.nearPlane = distance * 0.1f;
    camera.farPlane = distance * 3.0f;
    camera.background = {0.1f, 0.1f, 0.12f, 1.0f};
    camera.object().setPosition(target + Vec3(0, 0.7071f, -0.7071f) * distance);
    camera.object().setEuler({45, 0, 0});
    return camera;
}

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
    if (argumentCount != 3) {
        fmt::print("usage: level TEMPLATE PICTURE.png, such as level Levels/steamCrust/tutorial tutorial.png\n");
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
    showGround(*level);

    // As the player sees it when the battle begins, on a screen of 16 to 9.
    constexpr float farthest = 4170.0f * 1.4142f, nearest = 1414.2f;
    const Vec3 target = level->initialCameraTarget ? level->initialCameraTarget->position() : Vec3(0.0f);
    Camera& player = addCamera(target, farthest + (nearest - farthest) * level->initialCameraZoom);
    player.fieldOfView = 10.0f;
    const Image first = studio::takePicture(player, pictureHeight * 16 / 9, pictureHeight);

    drawMarks(*level);
    Bounds ground;
    for (const Ref<MeshRenderer>& tile : level->groundList) ground.add(tile->bounds());
    Camera& whole = addCamera(ground.center(), 6000.0f);
    whole.orthographic = true;
    whole.orthographicSize = ground.size().z * 0.7071f * 0.53f;
    const float width = ground.size().x / (ground.size().z * 0.7071f);
    const Image map = studio::takePicture(whole, static_cast<int>(width * pictureHeight), pictureHeight);

    return studio::close(arguments[2], sideBySide(map, first));
}
