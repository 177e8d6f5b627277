#include "app/ContentCheck.h"

#include <cstdio>
#include <fmt/format.h>
#include <map>
#include <set>

#include "engine/log/Log.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"

namespace {

// Whatever a file is for, its outermost element tells whether copies are made of it.
std::vector<std::string> templatePaths() {
    const std::filesystem::path& folder = Resources::folder();
    std::set<std::string> paths;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.path().extension() != ".xml") continue;
        const std::string path = entry.path().lexically_relative(folder).replace_extension().generic_string();
        if (const std::optional<XmlElement> root = Resources::xml(path); root && root->name == "object")
            paths.insert(path);
    }
    return {paths.begin(), paths.end()};
}

}  // namespace

bool checkContent(EngineOptions options) {
    options.display = Display::Headless;
    options.fixedStep = true;
    options.dataFolder.clear();
    Engine engine(options);

    LogCapture log;
    std::map<std::string, std::string> mistakes;  // each with the first template that shows it; others may inherit it
    const std::vector<std::string> paths = templatePaths();
    for (const std::string& path : paths) {
        const Ref<SceneObject> copy = Template::named(path).copy();
        if (copy) copy->setActive(false);  // all is filled and created; its steps would need a battle around it
        engine.runFrame();
        if (copy) copy->destroy();  // it may have gone by itself: of some there is only one
        engine.runFrame();
        for (const std::string& text : log.texts(LogLevel::Error)) mistakes.try_emplace(text, path);
        log.clear();
    }
    for (const auto& [text, path] : mistakes) fmt::print(stderr, "{} (seen in {})\n", text, path);
    fmt::print("content: {} templates checked, {} mistakes\n", paths.size(), mistakes.size());
    return !paths.empty() && mistakes.empty();
}
