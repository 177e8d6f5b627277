// device_bench [low|medium|high|extreme [FOLDER]]: what battles ask of the graphics device of such a class, a line for
// each shader: scene, kind, shader, corners, fragments for each pixel of the screen, and lamps that shine, with tabs
// between them. Draws and triangles stand on lines of their own. A picture of each battle goes into the folder.
#include <algorithm>
#include <array>
#include <filesystem>
#include <fmt/ranges.h>
#include <string>

#include "bench/DeviceTally.h"
#include "bench/FullBattle.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/Shader.h"

namespace {

constexpr int width = 2400, height = 1080;  // of a phone
// In the order of GE_Main::performanceSetting, since main() turns the position of a word into the
// setting.
constexpr std::array<std::string_view, 4> classes = {"low", "medium", "high", "extreme"};

struct Sight {
    std::string_view name;
    Load load;
    // That are played before the one that is measured.
    int frames = untilItIsFull;
};
const std::array<Sight, 4> sights = {{
    {.name = "quiet", .load = {.map = "tutorial", .levelNumber = 1}, .frames = 60},
    {.name = "bosses",
     .load = {.enemies = 16,
              .towers = 4,
              .kinds = {"sharkBoss_zombie", "flyingSkull", "zombie", "blob", "cultist", "mobilityButcher"},
              .map = "midBossRevenge",
              .levelNumber = 19}},
    {.name = "nightmare",
     .load = {.enemies = 40,
              .towers = 4,
              .kinds = {"zombie", "blob", "cultist", "zombie_runner", "gutThrower", "mobilityButcher", "flyingSkull",
                        "sentientEntrails", "carrot"},
              .map = "endlessNightmare",
              .type = "endless",
              .levelNumber = 4}},
    {.name = "fullest", .load = fullestBattle},
}};

// The order of the questions matters: names are looked at first, so an outline is never taken for
// a model, even if its shader uses normals. What is left is told apart only by the camera, so the
// same shader can be interface under one camera and an effect under another.
std::string_view kindOf(const DeviceWork& work, const Camera& camera) {
    if (work.shader == "depth") return "shadows";
    if (work.shader == "Custom/Ground" || work.shader == "Unlit/Texture") return "ground";
    if (work.shader.ends_with(" outline")) return "outlines";
    if (const auto shader = Shader::named(work.shader); shader && shader->usesNormals) return "models";
    return camera.orthographic ? "interface" : "effects";
}

void print(const Sight& sight, DeviceTally& tally) {
    // Throws away what was counted while the battle filled up, so that only the draws below are
    // told.
    tally.take();
    int draws = 0;
    int64_t triangles = 0;
    for (const Camera* camera : Camera::inOrder()) {
        if (!camera->isAwake()) continue;
        Renderer::draw(*camera);
        // Taken after each camera, so that work is put down to the camera that caused it. A shader
        // that serves two cameras gets lines for both.
        for (const DeviceWork& work : tally.take()) {
            draws += work.draws;
            triangles += work.triangles;
            int64_t corners = work.corners;
            for (size_t lamps = 0; lamps < work.fragments.size(); ++lamps) {
                // The line for no lamps is printed even without fragments, because it carries the
                // corners.
                if (lamps > 0 && work.fragments[lamps] == 0) continue;
                // Corners stand on a shader's first line only and are 0 on the others, so that the
                // column can be added up. The screen has 2,592,000 pixels: 5,184,000 fragments are
                // shown as 2.000, each pixel worked out twice on average.
                fmt::print("{}\t{}\t{}\t{}\t{:.3f}\t{}\n", sight.name, kindOf(work, *camera), work.shader,
                           std::exchange(corners, 0), static_cast<double>(work.fragments[lamps]) / (width * height),
                           lamps);
            }
        }
    }
    fmt::print("{}: {} draws, {} triangles\n", sight.name, draws, triangles);
}

}  // namespace

int main(int count, char** words) {
    const std::string_view wanted = count > 1 ? words[1] : "extreme";
    const auto found = std::ranges::find(classes, wanted);
    // The count includes the program's own name, so 3 means a class and a folder.
    if (count > 3 || found == classes.end()) {
        fmt::print(stderr, "usage: device_bench [{} [FOLDER]]\n", fmt::join(classes, "|"));
        return 2;
    }
    const auto deviceClass = static_cast<GE_Main::performanceSetting>(found - classes.begin());
    for (const Sight& sight : sights) {
        // Must come before the battle, whose engine compiles the shaders. It also goes after it,
        // so the device's functions are given back only when the engine has ended. Each battle has
        // its own engine and so its own tally.
        DeviceTally tally;
        FullBattle battle(sight.load, Display::Offscreen, width, height, deviceClass);
        for (int frame = 0; frame < sight.frames; ++frame) battle.runFrame();
        print(sight, tally);
        if (count < 3) continue;
        const std::filesystem::path folder = words[2];
        std::filesystem::create_directories(folder);
        // After print(), so that drawing the picture adds nothing to the numbers.
        if (!battle.engine.capture(folder / fmt::format("{}.png", sight.name))) {
            fmt::print(stderr, "no picture can be written to {}\n", folder.string());
            return 1;
        }
    }
}
