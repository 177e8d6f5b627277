#include "app/ContentCheck.h"

#include <cstdio>
#include <fmt/format.h>
#include <map>
#include <set>

#include "engine/log/Log.h"
#include "engine/render/Material.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/scene/Template.h"
#include "framework/screens/GameHooks.h"
#include "service/core/GamesCatalogue.h"
#include "service/core/SocialScriptable.h"
#include "service/core/Translation.h"

namespace {

// Whatever a file is for, its outermost element tells whether copies are made of it.
std::map<std::string, XmlElement> readTemplates() {
    const std::filesystem::path& folder = Resources::folder();
    std::map<std::string, XmlElement> templates;  // by path
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.path().extension() != ".xml") continue;
        const std::string path = entry.path().lexically_relative(folder).replace_extension().generic_string();
        if (std::optional<XmlElement> root = Resources::xml(path); root && root->name == "object")
            templates.emplace(path, std::move(*root));
    }
    return templates;
}

// Whoever names a sound or music that isn't there is silent.
void checkSounds(const XmlElement& element, const std::string& path) {
    for (const auto& [name, sound] : element.attributes) {
        const bool isSound = name.ends_with("SoundName") || (name == "name" && element.name.starts_with("sfx_"));
        const std::string_view folder = isSound ? "Sound" : name == "musicOverride" ? "Music" : "";
        if (!folder.empty() && !sound.empty() &&
            Resources::find(fmt::format("{}/{}", folder, sound), {".wav", ".ogg"}).empty())
            logError("{}:{}: there is no '{}' in the folder {}", path, element.line, sound, folder);
    }
    for (const XmlElement& child : element.children) checkSounds(child, path);
}

// Battles ask for some that no template names.
void loadMaterials() {
    for (const std::string& path : Resources::list("materials"))
        if (const std::optional<XmlElement> file = Resources::xml(path))
            for (const XmlElement* material : file->all("material")) Material::named(material->attribute("name", ""));
}

void copyOnce(const std::string& path, Engine& engine) {
    const Ref<SceneObject> copy = Template::named(path).copy();  // none if it has gone: of some there is only one
    if (copy) copy->setActive(false);  // all is filled and created; its steps would need a battle around it
    engine.runFrame();
    if (copy) copy->destroy();
    engine.runFrame();
}

// The games service reads its tables when it needs them.
void readServiceTables() {
    GamesCatalogue::GetAvailableGames();
    SocialScriptable::get();
    Translation::GetTranslationIfAvailable("Hub/UpdateTitle");
}

// Which reads all other tables.
void startGame(Engine& engine) {
    constexpr int mostFrames = 1000;
    Scene::load(1);
    engine.runFrame();
    for (int frame = 0; frame < mostFrames && !gameHooks().isLoaded(); ++frame) engine.runFrame();
    if (!gameHooks().isLoaded()) logError("the game does not start");
}

}  // namespace

bool checkContent(EngineOptions options) {
    options.display = Display::Headless;
    options.fixedStep = true;
    options.dataFolder.clear();
    Engine engine(options);

    LogCapture log;
    std::set<std::string> mistakes;
    // At once, for the game may not survive what comes next. Others may inherit a mistake: the first one shows it.
    const auto report = [&](const std::string& from) {
        for (const std::string& text : log.texts(LogLevel::Error))
            if (mistakes.insert(text).second) fmt::print(stderr, "{} (seen in {})\n", text, from);
        log.clear();
    };
    const std::map<std::string, XmlElement> templates = readTemplates();
    for (const auto& [path, root] : templates) {
        checkSounds(root, path);
        Template::named(path);
        report(path);
        copyOnce(path, engine);
        report(path);
    }
    loadMaterials();
    report("the materials");
    readServiceTables();
    report("the games service's tables");
    startGame(engine);
    report("the game's start");
    fmt::print("content: {} templates checked, {} mistakes\n", templates.size(), mistakes.size());
    return !templates.empty() && mistakes.empty();
}
