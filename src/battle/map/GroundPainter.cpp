#include "battle/map/GroundPainter.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <utility>

#include "battle/effects/GE_DynamicGroundRenderable.h"
#include "driver/GE_Main.h"
#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "engine/render/Renderer.h"
#include "framework/tools/RVTime.h"
#include "gamedata/levels/GE_LevelArrangement.h"

namespace {

// Each draws when it is told to, and never by itself.
Camera& addCamera(SceneObject& tile, std::string_view name, const std::shared_ptr<Texture>& picture, Vec3 place,
                  float pitch) {
    SceneObject& object = SceneObject::create(std::string(name), &tile);
    object.setActive(false);
    object.setPosition(tile.position() + place);
    object.setEuler({pitch, 0.0f, 0.0f});
    Camera& camera = object.add<Camera>();
    camera.orthographic = true;
    camera.clear = CameraClear::Nothing;
    camera.target = picture;
    return camera;
}

}  // namespace

void GroundPainter::createTiles(const GE_LevelArrangement& level) {
    stain = Material::create("stain", "Custom/Stain");
    const int size = GE_Main::currentPerformanceSetting == GE_Main::performanceSetting::low ? 512 : 1024;
    const int rows = tilesOf(level.groundConfig).rows;
    for (int index = 0; const Ref<MeshRenderer>& tile : level.groundList) {  // column by column
        addTile(*tile, fmt::format("groundTex_{}/{}", index / rows, index % rows), size);
        ++index;
    }
    for (const Ref<MeshRenderer>& tile : level.extraGroundList) addTile(*tile, "groundTex_extra", size);
}

void GroundPainter::addTile(MeshRenderer& tile, std::string name, int size) {
    const auto picture = Texture::target(std::move(name), size, size);
    const std::string_view shader = GE_Main::SupportsLights ? "Custom/Ground" : "Unlit/Texture";
    if (!Material::shaderExists(shader)) logError("GE_GameMap > ground instance - can't find shader: {}", shader);
    tile.material = Material::create("rtt" + picture->name(), shader);
    tile.material->setTexture("_MainTex", picture);

    // A tile is as deep as it is wide, times the root of 2: at 45 degrees it is a square.
    Camera& camera = addCamera(tile.object(), "rttCam", picture, {0.0f, 1000.0f, -1000.0f}, 45.0f);
    camera.orthographicSize = 512.0f;
    camera.aspect = 1.0f;
    camera.farPlane = 3000.0f;
    camera.layers = {"groundDecals", "shrap"};
    Ref<Camera> shadowCamera;
    if (!GE_Main::SupportsLights) {
        shadowCamera = addCamera(tile.object(), "shadowCam", picture, {0.0f, 2000.0f, 0.0f}, 90.0f);
        shadowCamera->orthographicSize = 721.92f;
        shadowCamera->aspect = 0.709f;
        shadowCamera->farPlane = 10000.0f;
        shadowCamera->layers = {"solidColliders"};
    }
    tiles.push_back({.camera = camera, .shadowCamera = shadowCamera});
    pictures.push_back(picture);
}

void GroundPainter::paint(const std::vector<Ref<RVBaseObject>>& once, const std::vector<SceneObject*>& decals) {
    for (SceneObject* decal : decals) decal->setActive(true);
    for (const Tile& tile : tiles) tile.camera->render();
    for (const Ref<RVBaseObject>& object : once)
        if (object) object->destruct();
    for (SceneObject* decal : decals) {
        // A level's painting is as large as all its tiles together, and nobody needs it any more.
        for (const MeshRenderer* picture : decal->getAllBelow<MeshRenderer>())
            if (const auto texture = picture->material ? picture->material->texture() : nullptr)
                Renderer::letGo(*texture);
        decal->setActive(false);
    }
}

// The faint shadow colour is laid down several times, each a little further aside: together they are soft. Fainter ones
// would be rounded away on the picture's 256 shades, and some of its red, green and blue sooner than the rest.
void GroundPainter::paintShadows(const std::vector<GE_BaseScenery*>& scenery) {
    if (tiles.empty() || !tiles.front().shadowCamera) return;
    constexpr int passes = 12;
    const auto flat = Material::create("ground shadow", "Custom/FlatColor");
    flat->setColor("_Color", {0.28f, 0.13f, 0.0f, 0.029f});

    for (GE_BaseScenery* piece : scenery) {
        MeshRenderer* picture = piece->object().get<MeshRenderer>();
        if (!piece->castShadow || !picture) {
            piece->object().setActive(false);
            continue;
        }
        piece->originalScale = piece->object().localScale();
        piece->originalPosition = piece->object().localPosition();
        piece->originalMaterial = std::exchange(picture->material, flat);
    }
    for (int pass = 0; pass < passes; ++pass) {
        const float share = static_cast<float>(pass) / passes;
        for (GE_BaseScenery* piece : scenery) {
            if (!piece->originalMaterial) continue;
            const float height = piece->object().get<MeshRenderer>()->bounds().size().y;
            const float length =
                piece->autoAdjustShadow ? std::clamp(height / 250.0f, 0.1f, 2.5f) : piece->shadowLengthMultiplyer;
            const Vec3 aside(72.5f * share * length - 2.5f, 0.0f, -2.5f - 67.5f * share * length);
            piece->object().setLocalPosition(piece->originalPosition + aside);
        }
        for (const Tile& tile : tiles) tile.shadowCamera->render();
    }
    for (GE_BaseScenery* piece : scenery) {
        if (piece->originalMaterial) {
            piece->object().get<MeshRenderer>()->material = std::exchange(piece->originalMaterial, nullptr);
            piece->object().setLocalScale(piece->originalScale);
            piece->object().setLocalPosition(piece->originalPosition);
        }
        piece->object().setActive(true);
    }
    for (Tile& tile : tiles) tile.shadowCamera->object().destroy();
}

void GroundPainter::clear() {
    for (const Tile& tile : tiles) {
        if (tile.camera) tile.camera->object().destroy();
        if (tile.shadowCamera) tile.shadowCamera->object().destroy();
    }
    for (const Ref<GE_DynamicGroundRenderable>& piece : debris)
        if (piece) piece->destruct();
    tiles.clear();
    pictures.clear();
    copies.clear();
    debris.clear();
    printed.clear();
    nextTile = 0;
}

// debris

// Each spot takes one print: what falls there later lies for as long as the others and leaves none, or a long battle
// would cover the whole map with them.
void GroundPainter::addDebris(GE_DynamicGroundRenderable& piece) {
    constexpr float spot = 100.0f;
    const bool isFirst = printed.emplace(std::lround(piece.x() / spot), std::lround(piece.z() / spot)).second;
    piece.object().setLayerOfAll(Layer(isFirst ? "shrap" : "nonRenderShrap"));
    debris.push_back(piece);
}

void GroundPainter::step() {
    const Random::ForLooks numbers;
    if (debris.empty() || tiles.empty()) return;
    secondsToNextTile -= RVTime::deltaTime;
    if (secondsToNextTile >= 0.0f) return;
    secondsToNextTile = 0.5f;
    paintDebris(tiles[nextTile]);
    nextTile = (nextTile + 1) % tiles.size();
    std::erase_if(debris, [](const Ref<GE_DynamicGroundRenderable>& piece) {
        if (!piece) return true;
        if (--piece->groundRenderCount > 0) return false;
        piece->staggeredOutro = Random::between(0.01f, 1.0f);  // painted on every tile: it may go
        return true;
    });
}

// Pieces leave a stain, and keep their looks until they go.
void GroundPainter::paintDebris(const Tile& tile) {
    looks.clear();
    for (const Ref<GE_DynamicGroundRenderable>& piece : debris)
        if (MeshRenderer* picture = piece ? piece->object().get<MeshRenderer>() : nullptr)
            looks.emplace_back(picture, std::exchange(picture->material, stain));
    tile.camera->render();
    for (auto& [picture, material] : looks) picture->material = std::move(material);
}

// absence

void GroundPainter::store() {
    if (!copies.empty()) return;  // these are still to be put back
    for (const auto& picture : pictures) copies.push_back(picture->read());
}

void GroundPainter::restore() {
    if (copies.size() == pictures.size())
        for (size_t index = 0; index < copies.size(); ++index) pictures[index]->write(copies[index]);
    copies.clear();
}
