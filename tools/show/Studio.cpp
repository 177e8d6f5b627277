/*
 * Prepares the engine to draw templates without a window, lights them, takes pictures and cleans
 * up. A tool calls open() first, fills the scene, takes one or more pictures and ends with
 * close(), whose result it can return from main.
 */
#include "show/Studio.h"

#include <fmt/format.h>

#include "engine/frame/EngineClasses.h"
#include "engine/render/Light.h"
#include "engine/render/Renderer.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Scene.h"
#include "framework/FrameworkClasses.h"
#include "gamedata/GameDataClasses.h"

namespace studio {

const Template* open(const char* templatePath) {
    Resources::setFolder(CONTENT_DIR);  // as baked: pictures are drawn there
    registerEngineClasses();
    registerFrameworkClasses();
    registerGameDataClasses();
    if (!Template::exists(templatePath)) {
        fmt::print("there is no {}.xml in content/\n", templatePath);
        return nullptr;
    }
    // The template is loaded only once the renderer has started.
    return Renderer::startWithoutWindow() ? &Template::named(templatePath) : nullptr;
}

void addSun() {
    Light& sun = SceneObject::create("sun").add<Light>();
    sun.object().setEuler({50, 38, 0});
    sun.intensity = 0.55f;
    sun.castsShadow = true;
}

Image takePicture(const Camera& camera, int width, int height) {
    Renderer::setScreenSize(width, height);
    Renderer::drawFrame();
    Image picture = Renderer::capture();
    // Each picture has its own camera, so this one must not stay for the next.
    camera.object().destroy();
    return picture;
}

int close(const char* file, const Image& picture) {
    const bool isWritten = writePng(file, picture);
    if (!isWritten) fmt::print("{} cannot be written\n", file);
    // The scene is emptied while the renderer still runs, and both steps happen even if the file
    // could not be written.
    Scene::reset();
    Renderer::stop();
    return isWritten ? 0 : 1;
}

}  // namespace studio
