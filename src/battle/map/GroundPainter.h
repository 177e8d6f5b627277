// Everything that lies flat on the ground is painted into the textures of its tiles, and costs nothing from then on.
//
// Each tile has a camera that never clears: what a level's ground and decals show at first stays, and debris joins it.
#pragma once

#include <memory>
#include <set>
#include <utility>
#include <vector>

#include "engine/render/Camera.h"
#include "engine/render/Image.h"
#include "engine/render/Texture.h"

class GE_BaseScenery;
class GE_DynamicGroundRenderable;
class GE_LevelArrangement;
class Material;
class MeshRenderer;
class RVBaseObject;

class GroundPainter {
public:
    void createTiles(const GE_LevelArrangement& level);
    void paint(const std::vector<Ref<RVBaseObject>>& once,
               const std::vector<SceneObject*>& decals);             // and removes them
    void paintShadows(const std::vector<GE_BaseScenery*>& scenery);  // soft ones, where no light throws any
    void clear();

    void addDebris(GE_DynamicGroundRenderable& debris);
    void step();  // a tile each half second, while there is debris
    int tileCount() const { return static_cast<int>(tiles.size()); }
    const std::vector<std::shared_ptr<Texture>>& textures() const { return pictures; }

    // The graphics driver may lose the textures while the game is away.
    void store();
    void restore();

private:
    struct Tile {
        Ref<Camera> camera;
        Ref<Camera> shadowCamera;  // none where lights throw shadows
    };
    void addTile(MeshRenderer& tile, std::string name, int size);
    void paintDebris(const Tile& tile);

    std::vector<Tile> tiles;
    std::vector<std::shared_ptr<Texture>> pictures;
    std::vector<Image> copies;  // while the game is away
    std::vector<Ref<GE_DynamicGroundRenderable>> debris;
    std::set<std::pair<long, long>> printed;  // spots that show a print
    std::shared_ptr<Material> stain;          // what debris leaves on the ground
    std::vector<std::pair<MeshRenderer*, std::shared_ptr<Material>>> looks;  // its own, while it leaves that
    float secondsToNextTile = 0.0f;
    size_t nextTile = 0;
};
