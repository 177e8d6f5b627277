/*
 * Loads sprite sheets, sounds, voices and fonts at start-up and then finds templates, maps and
 * materials by name. Control starts in initialInit, which publishes the instance and loads the
 * menu's sheets, and goes on in init, which loads the rest in steps and builds the lookup maps.
 * The gear maps must be full before the hook for lost gear is installed, because its answer rests
 * on them. Later, screens load and unload their own sheets in pairs. Lookups that fail mostly
 * write to the log and return null or an empty list, so callers have to expect that.
 */
#include "gamedata/catalogue/BruntkeepAssets.h"

#include <algorithm>
#include <span>

#include "engine/log/Log.h"
#include "engine/render/Renderer.h"
#include "engine/routines/Routine.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/sprites/RVAtlasLoader.h"
#include "framework/sprites/RVBitmapFontLoader.h"
#include "gamedata/kinds/EnemyKinds.h"
#include "gamedata/kinds/GameDataHooks.h"
#include "gamedata/kinds/GearLists.h"

namespace {

constexpr std::string_view sheetFolder = "spritesheets/";
constexpr std::string_view basicShader = "Custom/RVBasic_VColor_TexAlphaMask";

// The defaults let most entries give just a name. Unloading passes the same name and enable2X as
// loading, so both have to come from the same entry.
struct Sheet {
    std::string_view name;
    bool enable2X = BruntkeepAssets::CONST_2X_ENABLED;
    std::string_view shader = basicShader;
};
using Sheets = std::span<const Sheet>;

constexpr Sheet menuSheets[] = {{"ui_01"}};
// Lists may share a sheet: ui_skillIcons is also in the hero view and ui_inGame_A in the
// encyclopedia. Keep this in mind when changing when a screen loads or unloads.
constexpr Sheet missionSheets[] = {{"ui_inGame_A"}, {"ui_skillIcons"}};
constexpr Sheet heroViewSheets[] = {{"ui_skillIcons"}, {"ui_weapons"}, {"ui_armour"}};
constexpr Sheet titleSheets[] = {{"ui_title"}};
constexpr Sheet creditsSheets[] = {{"ui_credits"}};
constexpr Sheet encyclopediaSheets[] = {{"ui_inGame_A"}};
// Loaded once by init and handed to no unload here, unlike the lists of the single screens.
constexpr Sheet sheetsForGood[] = {{"ui_shared"},
                                   {"ui_depth", BruntkeepAssets::CONST_2X_ENABLED, "Unlit/TransparentWithDepthBuffer"},
                                   {"gp_fx", BruntkeepAssets::CONST_2X_DISABLED, "Custom/Effects"}};

void load(Sheets sheets) {
    for (const Sheet& sheet : sheets) RVAtlasLoader::loadSheet(sheetFolder, sheet.name, sheet.enable2X, sheet.shader);
}
void unload(Sheets sheets) {
    for (const Sheet& sheet : sheets) RVAtlasLoader::unloadSheet(sheetFolder, sheet.name, sheet.enable2X);
}

// The key is what the lines are filed under, the folder is where their sounds lie. They are
// separate because they can differ, as in "afterKilling" and "afterkilling", which matters where
// file names are case-sensitive.
struct ChatterType {
    std::string_view key, folder;
};
constexpr ChatterType chatterTypes[] = {
    {"afterKilling", "afterkilling"}, {"awaitOrder", "awaitOrder"}, {"death", "death"},     {"defeat", "defeat"},
    {"fallenAlly", "fallenAlly"},     {"greeting", "greeting"},     {"hurt", "hurt"},       {"idle", "idle"},
    {"receiveOrder", "receiveOrder"}, {"taunt", "taunt"},           {"victory", "victory"}, {"usePower", "usePower"},
};

// Without a sound manager the result is an empty list and an entry in the log, so start-up goes on
// in silence.
std::vector<std::string> loadSounds(std::string_view folder) {
    if (RVSoundManager* sounds = RVSoundManager::instance()) return sounds->loadSoundsInFolder(folder);
    logError("there is no sound manager to load '{}'", folder);
    return {};
}

// A missing name gives a default Value, which is null for the pointers stored here. Using find
// instead of the [] operator keeps failed lookups from adding empty entries, and works on a const
// map.
template <class Value>
Value valueOf(const BruntkeepAssets::ByName<Value>& lookup, std::string_view name) {
    const auto found = lookup.find(name);
    return found == lookup.end() ? Value() : found->second;
}

// A name stored with a null pointer is reported just like a name that is missing.
const Template* findTemplate(const BruntkeepAssets::ByName<const Template*>& lookup, std::string_view name,
                             std::string_view complaint) {
    const Template* found = valueOf(lookup, name);
    if (!found) logError("{}: {}", complaint, name);
    return found;
}

// The first entry with a name wins. try_emplace leaves it in place when a second one comes, which
// is then reported and cannot be found by name.
void addByName(const TemplateList& list, BruntkeepAssets::ByName<const Template*>& lookup, std::string_view complaint) {
    for (const Template* entry : list)
        if (!lookup.try_emplace(entry->name(), entry).second) logWarning("{}: {}", complaint, entry->name());
}

// As long as anything is missing that the shop sells, the start has failed, and what the player owns may come back.
bool isGearLost(std::string_view prefabName) {
    const BruntkeepAssets* assets = BruntkeepAssets::instance();
    // Without a catalogue nothing can be judged, so nothing is declared lost.
    if (!assets) return false;
    const auto isThere = [&](std::string_view name) {
        return assets->checkWeaponExists(name) || assets->checkArmourExists(name);
    };
    // The test for empty is needed because all_of is true for an empty range, and a shelf that
    // failed to load would pass as complete.
    const auto isComplete = [&](const std::vector<std::string>& shelf) {
        return !shelf.empty() && std::ranges::all_of(shelf, isThere);
    };
    // The item itself must be missing while everything on the shelves of every class is there. If
    // one weapon of one class is absent as well, the answer is false for all gear.
    return !isThere(prefabName) && std::ranges::all_of(heroClasses(), [&](const HeroClass& own) {
        return isComplete(GearLists::GetWeaponList(own.id)) && isComplete(GearLists::GetArmourList(own.id));
    });
}

}  // namespace

// Before initialInit there is no instance, so callers get a reference to an empty static list,
// which stays valid after the call.
const SoundEffectsList& BruntkeepAssets::sfx() {
    static const SoundEffectsList whileThereIsNoCatalogue;
    return _instance ? _instance->soundEffects : whileThereIsNoCatalogue;
}

// start-up

void BruntkeepAssets::initialInit() {
    _instance = this;
    // The reset has to come before the first sheet is loaded, not after it.
    RVAtlasLoader::reset();
    load(menuSheets);
}

// A coroutine that yields its progress between the heavy steps. The lists that loadSounds returns
// for "Sound" and "Music" are dropped, as the call is made for the loading itself.
Routine BruntkeepAssets::init() {
    loadSounds("Sound");
    co_yield 15;
    loadSounds("Music");
    co_yield 30;
    // The seven classes yield 40, 45 and so on up to 70, which leaves room before the 80 below.
    // More than two further classes would take the progress past it.
    int progress = 40;
    for (const auto heroClass : {"assault", "bombardier", "engineer", "recon", "rocketeer", "saboteur", "scientist"}) {
        loadHeroChatterForClass(heroClass);
        co_yield progress;
        progress += 5;
    }
    load(sheetsForGood);
    Renderer::prepareShaders();
    co_yield 80;
    RVBitmapFontLoader::reset();
    for (const std::string_view font : {font_heading, font_subHeading, font_body})
        RVBitmapFontLoader::loadSheet("bitmapFonts/", font);
    co_yield 85;
    buildGearLookups();
    co_yield 90;
    buildUnitLookups();
    // Installed after both gear maps are built, as the hook looks items up in them.
    gameDataHooks().isGearLost = isGearLost;
    co_yield 100;
}

// Everything is cleared first, so that a second run does not report each entry as a duplicate.
// Backface and hit materials go too, since they were made from the materials of the previous run,
// and are created again on demand. A missing hit shader is just logged here;
// addHitMaterialToLookup then returns null.
void BruntkeepAssets::buildGearLookups() {
    if (!Material::shaderExists(hitShader)) logError("GE_Assets > failed to find hit shader");
    _materialLookup.clear();
    _backfaceMaterials.clear();
    hitMaterialLookup.clear();
    _heroWeaponsDictionary.clear();
    _heroArmourDictionary.clear();
    for (const std::shared_ptr<Material>& material : materialLookups)
        if (!_materialLookup.try_emplace(material->name(), material).second)
            logWarning("trying to add two material lookups with the same name: {}", material->name());
    addByName(heroWeapons, _heroWeaponsDictionary, "wpn added to assets twice");
    addByName(heroArmour, _heroArmourDictionary, "armour added to assets twice");
}

void BruntkeepAssets::buildUnitLookups() {
    // The map stores addresses of the catalogue's own lists, not copies. Its keys must be the same
    // class names that getHeroTransformByName knows.
    _armourSets = {{"recon", &suit_reconDefault},         {"saboteur", &suit_saboteurDefault},
                   {"rocketeer", &suit_rocketeerDefault}, {"engineer", &suit_engineerDefault},
                   {"assault", &suit_assaultDefault},     {"bombardier", &suit_bombadierDefault},
                   {"scientist", &suit_scientistDefault}};
    // The kinds must be read before the loop below goes through them.
    readEnemyKinds();
    enemyPrefabs.clear();
    for (const EnemyKind& kind : enemyKinds()) {
        // The world is part of the path but not of the key. Two kinds with one name in different
        // worlds would therefore share an entry, and the later one would replace the earlier.
        const std::string path = fmt::format("templates/enemies/{}/{}", kind.world, kind.name);
        if (Template::exists(path))
            enemyPrefabs[kind.name] = &Template::named(path);
        else
            logError("the enemy {} has no template: {}", kind.name, path);
    }
}

// sprite sheets

void BruntkeepAssets::LoadMissionTextures() {
    // The mission sheets come in before the menu sheets go, so for a moment both sets are loaded.
    load(missionSheets);
    unload(menuSheets);
}
// Reverses LoadMissionTextures, so the two have to be called in turn.
void BruntkeepAssets::UnloadMissionTextures() {
    unload(missionSheets);
    load(menuSheets);
}
void BruntkeepAssets::LoadHeroViewTextures() { load(heroViewSheets); }
void BruntkeepAssets::UnloadHeroViewTextures() { unload(heroViewSheets); }
void BruntkeepAssets::LoadTitleTextures() { load(titleSheets); }
void BruntkeepAssets::UnloadTitleTextures() { unload(titleSheets); }
void BruntkeepAssets::LoadCreditsTextures() { load(creditsSheets); }
void BruntkeepAssets::UnloadCreditsTextures() { unload(creditsSheets); }
void BruntkeepAssets::LoadEncyclopediaTextures() { load(encyclopediaSheets); }
void BruntkeepAssets::UnloadEncyclopediaTextures() { unload(encyclopediaSheets); }

// Moves the left and right edges of a sprite inwards by fractions of its width. With w 64 and sw
// 512 the width is 0.125 in texture coordinates, so an inLeft of 0.1 shifts the left corners by
// 0.0125. The shift starts from where the corners are now, while the width is that of the whole
// sprite. An unknown sprite is left out.
void BruntkeepAssets::contractUVsHorizontal(std::string_view spriteName, float inLeft, float inRight) {
    const std::shared_ptr<RVSpriteData> sprite = RVAtlasLoader::editSpriteNamed(spriteName);
    if (!sprite) return;
    const float width = static_cast<float>(sprite->w) / static_cast<float>(sprite->sw);
    // Bound by reference, so the changes below reach the sprite's own corners and not a copy.
    auto& [topLeft, topRight, bottomLeft, bottomRight] = sprite->editUVs(0);
    topLeft.x += width * inLeft;
    bottomLeft.x += width * inLeft;
    topRight.x -= width * inRight;
    bottomRight.x -= width * inRight;
}

// Here y grows upwards, so the top corners are lowered by subtracting and the bottom ones raised
// by adding. With h 128 and sh 1024 the height is 0.125, and an inTop of 0.2 lowers the top by
// 0.025.
void BruntkeepAssets::contractUVsVertical(std::string_view spriteName, float inTop, float inBottom) {
    const std::shared_ptr<RVSpriteData> sprite = RVAtlasLoader::editSpriteNamed(spriteName);
    if (!sprite) return;
    const float height = static_cast<float>(sprite->h) / static_cast<float>(sprite->sh);
    auto& [topLeft, topRight, bottomLeft, bottomRight] = sprite->editUVs(0);
    topLeft.y -= height * inTop;
    topRight.y -= height * inTop;
    bottomLeft.y += height * inBottom;
    bottomRight.y += height * inBottom;
}

// templates by name

const Template* BruntkeepAssets::getTowerTransformByLookup(std::string_view name) const {
    // Towers have no map of their own; the name goes straight into the path. Existence is asked
    // first, so a wrong name ends in the log and a null result.
    const std::string path = fmt::format("templates/weapons/towers/{}", name);
    if (Template::exists(path)) return &Template::named(path);
    logError("bad tower lookup: {}", name);
    return nullptr;
}
// Null for an unknown enemy, and also for one whose template was missing in buildUnitLookups.
const Template* BruntkeepAssets::getEnemyTransformByLookup(std::string_view name) const {
    return findTemplate(enemyPrefabs, name, "bad enemy lookup");
}
const Template* BruntkeepAssets::getHeroWeaponByName(std::string_view name) const {
    return findTemplate(_heroWeaponsDictionary, name, "getWeaponByName > key not found");
}
const Template* BruntkeepAssets::getHeroArmourByName(std::string_view name) const {
    return findTemplate(_heroArmourDictionary, name, "getArmourByName > key not found");
}
// Unlike the getters, these checks log nothing, so isGearLost can ask about absent gear without
// filling the log.
bool BruntkeepAssets::checkWeaponExists(std::string_view name) const { return _heroWeaponsDictionary.contains(name); }
bool BruntkeepAssets::checkArmourExists(std::string_view name) const { return _heroArmourDictionary.contains(name); }

const Template* BruntkeepAssets::getHeroTransformByName(std::string_view className) const {
    const std::pair<std::string_view, const AssetTemplate&> heroes[] = {
        {"recon", hero_recon},         {"saboteur", hero_saboteur}, {"rocketeer", hero_rocketeer},
        {"engineer", hero_engineer},   {"assault", hero_assault},   {"bombardier", hero_bombardier},
        {"scientist", hero_scientist},
    };
    for (const auto& [name, hero] : heroes)
        if (name == className) return &static_cast<const Template&>(hero);
    logError("could not get hero transform for name: {}", className);
    return nullptr;
}

// Returns a reference, so an unknown class gets a shared empty list that callers can loop over
// without testing for null.
const TemplateList& BruntkeepAssets::getHeroArmourSetByName(std::string_view className) const {
    if (const TemplateList* found = valueOf(_armourSets, className)) return *found;
    logError("getArmourSetByName > key not found: {}", className);
    static const TemplateList none;
    return none;
}

// levels

GROUND_TEXTURE BruntkeepAssets::GetTextureByName(std::string_view level) const {
    // A level counts as steamCrust whenever it is not in horrorLevels, even if its name is
    // unknown.
    return std::ranges::find(horrorLevels, level) == horrorLevels.end() ? GROUND_TEXTURE::steamCrust
                                                                        : GROUND_TEXTURE::horror;
}

// The folder follows from the ground texture, so moving a level between the lists also changes
// where its map is looked for. A level "dock" outside horrorLevels gives "Levels/steamCrust/dock".
std::string BruntkeepAssets::mapOf(std::string_view level) const {
    const bool isHorror = GetTextureByName(level) == GROUND_TEXTURE::horror;
    return fmt::format("Levels/{}/{}", isHorror ? "horror" : "steamCrust", level);
}

// Does not test whether the map exists; hasMap answers that beforehand.
const Template& BruntkeepAssets::getLevelByName(std::string_view level) const { return Template::named(mapOf(level)); }

bool BruntkeepAssets::hasMap(std::string_view level) const { return Template::exists(mapOf(level)); }

// Looks at the two lists of names and not at the templates, so a name accepted here can still fail
// in hasMap.
bool BruntkeepAssets::levelNameIsValidAndExists(std::string_view level) const {
    for (const auto* names : {&horrorLevels, &steamLevels})
        if (std::ranges::find(*names, level) != names->end()) return true;
    logError("no level exists with the name: {}", level);
    return false;
}

// materials

std::shared_ptr<Material> BruntkeepAssets::getMaterialByName(std::string_view name) const {
    // The copied pointer shares ownership, so the material stays alive for the caller even if the
    // lookups are rebuilt.
    const std::shared_ptr<Material> found = valueOf(_materialLookup, name);
    if (!found) logWarning("could not find material: {}", name);
    return found;
}

// Made on first request and then reused, with the material's name as the key, so two materials of
// one name share a backface. The texture is taken at creation; a later change to the original does
// not carry over.
std::shared_ptr<Material> BruntkeepAssets::getBackfaceMaterial(const Material& material) {
    std::shared_ptr<Material>& backface = _backfaceMaterials[material.name()];
    if (!backface) {
        backface = Material::create(material.name() + "_backface", deadUnitDoubleSidedShader);
        backface->setTexture("_MainTex", material.texture());
    }
    return backface;
}

// Creates the variant on first use and returns the stored one afterwards: "trooper" is filed as
// "trooper_hit". The shader is tested before the map is touched, so a failure leaves no empty
// entry behind.
std::shared_ptr<Material> BruntkeepAssets::addHitMaterialToLookup(const std::shared_ptr<Material>& material) {
    if (!Material::shaderExists(hitShader)) return nullptr;
    const std::string hitName = material->name() + "_hit";
    std::shared_ptr<Material>& hit = hitMaterialLookup[hitName];
    if (!hit) {
        hit = Material::create(hitName, hitShader);
        hit->setTexture("_MainTex", material->texture());
        hit->setNumber("Emissive Color", 0.85f);
        // The original goes into the same map under its plain name, beside its hit variant.
        hitMaterialLookup.emplace(material->name(), material);
    }
    return hit;
}

// voices

void BruntkeepAssets::loadHeroChatterForClass(std::string_view className) {
    auto& lines = heroChatter[std::string(className)];
    // Needed when a class is loaded again, because emplace below would keep the old lines.
    lines.clear();
    for (const ChatterType& type : chatterTypes)
        lines.emplace(type.key, loadHeroChatterForType(className, type.folder));
    loadHeroChatterForType(className, "specialCase");  // played by name
}

// The type is the name of a folder, not the key of the lines: for recon it gives paths such as
// "hero_voices/recon/afterkilling".
std::vector<std::string> BruntkeepAssets::loadHeroChatterForType(std::string_view className,
                                                                 std::string_view chatterType) {
    return loadSounds(fmt::format("hero_voices/{}/{}", className, chatterType));
}
