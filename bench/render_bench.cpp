// What it costs to make 10,000 sprites in 10 materials ready for the graphics device, beside moving and writing the
// same corners from plain arrays that are in order already.
#include <array>
#include <benchmark/benchmark.h>
#include <vector>

#include "bench/Allocations.h"
#include "engine/render/DrawList.h"
#include "engine/render/MeshRenderer.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Scene.h"

namespace {

// Times how ten thousand small quads become a draw list, and sets a plain loop over arrays against
// it. The scene side creates the sprites once; each round then sets the places of a chosen share
// of them, refreshes the drawables and prepares the list for one view. The bare side goes through
// one array and writes moved corners and indices into buffers that are already large enough. Both
// take sizes and places from cornersOf and placeOf, so they handle the same geometry.
constexpr int spriteCount = 10'000, materialCount = 10;
// Two triangles that share the edge between corners 1 and 2. This fits only the corner order of
// cornersOf, upper left, upper right, lower left, lower right; uvs keeps the same order.
constexpr std::array<uint16_t, 6> quad = {0, 1, 2, 1, 3, 2};
constexpr std::array<Vec2, 4> uvs = {Vec2(0, 1), Vec2(1, 1), Vec2(0, 0), Vec2(1, 0)};

// Half sizes run from 4 to 10 and then start again: sprite 0 is 8 units wide, sprite 6 is 20,
// sprite 7 is 8 again.
std::array<Vec3, 4> cornersOf(int sprite) {
    const float half = 4.0f + static_cast<float>(sprite % 7);
    return {Vec3(-half, half, 0), Vec3(half, half, 0), Vec3(-half, -half, 0), Vec3(half, -half, 0)};
}

// The materials are mixed among the sprites as they were made, and lie in layers, as on a menu.
Vec3 placeOf(int sprite) {
    // A grid of 125 columns and 80 rows. Sprite 1234 stands in column 109 and row 9, at x 372 and
    // y -279, and its layer 4 puts it at z -8. The layer uses the same remainder as the choice of
    // material, so each depth holds a single material.
    return {static_cast<float>(sprite % 125) * 8.0f - 500.0f, static_cast<float>(sprite / 125) * 9.0f - 360.0f,
            static_cast<float>(sprite % materialCount) * -2.0f};
}

std::vector<SceneObject*> makeSprites() {
    Resources::setFolder(SOURCE_DIR "/content");
    std::vector<std::shared_ptr<Material>> materials;
    for (int index = 0; index < materialCount; ++index) {
        materials.push_back(Material::create("sheet", "spriteAtlasTransparent"));
        materials.back()->setTexture("_MainTex", Texture::fromImage("sheet", {.width = 1, .height = 1, .pixels = {}}));
    }
    std::vector<SceneObject*> sprites;
    for (int index = 0; index < spriteCount; ++index) {
        sprites.push_back(&SceneObject::create("sprite"));
        MeshRenderer& renderer = sprites.back()->add<MeshRenderer>();
        renderer.mesh = Mesh::create();
        renderer.mesh->setVertices(cornersOf(index));
        renderer.mesh->setUVs(uvs);
        renderer.mesh->setTriangles(quad);
        renderer.mesh->setColor({1, 1, 1, 1});
        // Neighbours in the order of creation differ in material: sprite 12 gets number 2, sprite
        // 13 number 3. A thousand sprites share each one, while each mesh belongs to one sprite.
        renderer.material = materials[static_cast<size_t>(index % materialCount)];
        sprites.back()->setPosition(placeOf(index));
    }
    return sprites;
}

// The argument tells how many of each hundred sprites moved since the last frame.
void prepareSprites(benchmark::State& state) {
    const std::vector<SceneObject*> sprites = makeSprites();
    const auto movedOfHundred = static_cast<size_t>(state.range(0));
    DrawList list;
    View view;
    view.eye = {0, 0, -1000};
    const auto prepare = [&] {
        Drawables::instance().refresh();
        list.prepare(view);
        benchmark::DoNotOptimize(list.triangles().data());
    };
    // Once before the measurement, so that the work of meeting all sprites for the first time
    // isn't counted.
    prepare();
    {
        const AllocationsShown allocations(state);
        for (auto _ : state) {
            // With the argument 10, sprites 0 to 9 of each hundred are set, a thousand in all; 0
            // sets none and 100 sets all. Each gets the place it was created with, so the picture
            // is the same after each round.
            for (size_t index = 0; index < sprites.size(); ++index)
                if (index % 100 < movedOfHundred) sprites[index]->setLocalPosition(placeOf(static_cast<int>(index)));
            prepare();
        }
    }
    state.counters["batches"] = static_cast<double>(list.batches().size());
    // The sprites live in the scene, not in the vector of pointers, and would still be there for
    // the next run.
    Scene::reset();
}
BENCHMARK(prepareSprites)->Arg(0)->Arg(10)->Arg(100)->Unit(benchmark::kMicrosecond);

struct BareSprite {
    Affine place;
    std::array<Mesh::Corner, 4> corners;
};

void prepareSpritesBare(benchmark::State& state) {
    std::vector<BareSprite> sprites(spriteCount);
    for (int index = 0; index < spriteCount; ++index) {
        BareSprite& sprite = sprites[static_cast<size_t>(index)];
        sprite.place.origin = placeOf(index);
        const std::array<Vec3, 4> corners = cornersOf(index);
        for (size_t corner = 0; corner < 4; ++corner) sprite.corners[corner] = {corners[corner], ~0u, uvs[corner]};
    }
    // Sized once for 40,000 corners and 60,000 indices, so the timed loop only writes and has
    // nothing to allocate.
    std::vector<Mesh::Corner> corners(spriteCount * 4);
    std::vector<uint32_t> triangles(spriteCount * quad.size());
    for (auto _ : state) {
        Mesh::Corner* corner = corners.data();
        uint32_t* index = triangles.data();
        for (const BareSprite& sprite : sprites) {
            // The number of corners written so far, which is where this sprite's own begin. For
            // the third sprite it is 8, and its triangles become 8, 9, 10 and 9, 11, 10.
            const auto first = static_cast<uint32_t>(corner - corners.data());
            for (const uint16_t place : quad) *index++ = first + place;
            for (const Mesh::Corner& from : sprite.corners)
                *corner++ = {sprite.place.point(from.position), from.color, from.uv};
        }
        benchmark::DoNotOptimize(corners.data());
        benchmark::DoNotOptimize(triangles.data());
    }
}
BENCHMARK(prepareSpritesBare)->Unit(benchmark::kMicrosecond);

}  // namespace
