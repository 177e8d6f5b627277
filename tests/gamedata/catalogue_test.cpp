/*
 * Tests BruntkeepAssets, the catalogue of templates, materials, sprites and voices. Tests named
 * Assets run it on the game's real content and check that the content fits together; those named
 * AssetsOf write a small content folder first and check how the catalogue treats good, missing and
 * doubled entries. Both go through the Catalogue helper, which builds an engine and the assets
 * object, while load() runs the longer loading routine only where a test needs it.
 */
#include <fstream>
#include <gmock/gmock.h>

#include "engine/log/Log.h"
#include "engine/models/ShapeModel.h"
#include "engine/resources/Resources.h"
#include "engine/resources/Xml.h"
#include "framework/Stage.h"
#include "framework/sounds/RVSoundManager.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/GameDataClasses.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/kinds/EnumNames.h"
#include "gamedata/kinds/GameDataHooks.h"
#include "gamedata/kinds/GearLists.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

namespace {

// An engine whose catalogue is made from templates/assets and, if asked to, loaded.
class Catalogue {
public:
    // The classes are registered before the template is copied, because the copy is asked for its
    // BruntkeepAssets at once. The sound manager is there before any loading, since tests look up
    // loaded sounds in it.
    explicit Catalogue(const std::filesystem::path& contentFolder)
        : engine({.contentFolder = contentFolder, .fixedStep = true}) {
        gameDataHooks() = {};
        RVAtlasLoader::forgetAll();  // whatever the test before has loaded
        registerGameDataClasses();
        SceneObject::create("sounds").add<RVSoundManager>();
        assets = Template::named("templates/assets").copy().get<BruntkeepAssets>();
        assets->initialInit();
    }
    // Loading can leave hooks behind, which the next test must not meet.
    ~Catalogue() { gameDataHooks() = {}; }

    std::vector<int> load() { return run(assets->init()); }

    // Notes the progress once before each frame until the routine ends. A failed routine also ends
    // the loop, so its failure text is checked afterwards; it is empty on success.
    std::vector<int> run(Routine loader) {  // what a loading screen sees of it
        std::vector<int> progress;
        const RoutineRef loading = startRoutine(*assets, std::move(loader));
        for (; loading.isRunning(); engine.runFrame()) progress.push_back(loading.progress());
        EXPECT_EQ(loading.failure(), "");
        return progress;
    }

    Engine engine;
    Ref<BruntkeepAssets> assets;
};

TEST(Assets, TheGamesOwnLoadStepByStep) {
    Catalogue game(CONTENT_DIR);
    // There is one number for each frame, so a loading step that takes another frame or reports
    // another value changes this list.
    EXPECT_THAT(game.load(), ElementsAre(15, 30, 40, 45, 50, 55, 60, 65, 70, 80, 85, 90, 100));

    // Each of the interface's sounds is there.
    const SoundEffectsList& sfx = BruntkeepAssets::sfx();
    for (const SfxItem* item :
         {&sfx.sfx_uiPositive, &sfx.sfx_uiNegative, &sfx.sfx_uiCoins, &sfx.sfx_uiSkillUp, &sfx.sfx_uiSubtleClick,
          &sfx.sfx_uiNotice, &sfx.sfx_uiWarning, &sfx.sfx_uiShuffle, &sfx.sfx_pause, &sfx.sfx_selectTower,
          &sfx.sfx_buildTower, &sfx.sfx_useAbility, &sfx.sfx_bringItOn, &sfx.sfx_quit, &sfx.sfx_gainXp,
          &sfx.sfx_levelUp, &sfx.sfx_rankStars})
        EXPECT_NE(RVSoundManager::instance()->getSoundObjByName(item->name), nullptr) << item->name;

    // Fonts and shared sprites are ready for the first screen.
    EXPECT_NE(RVBitmapFontLoader::getSpriteForKeycode('A', BruntkeepAssets::font_body), nullptr);
    EXPECT_TRUE(RVAtlasLoader::checkSpriteExists("gFrame"));
}

TEST(Assets, EveryLevelLiesInTheWorldThatItsMissionsAreMadeFor) {
    const Catalogue game(CONTENT_DIR);
    // Read straight from the source folder, not through Resources, as the maps are only the
    // yardstick here.
    std::ifstream file(SOURCE_DIR "/content/missions/maps.xml");
    const std::string text(std::istreambuf_iterator<char>(file), {});
    const auto maps = parseXml(text, "maps.xml");
    // An empty list would let the loop below pass without checking a thing.
    ASSERT_TRUE(maps && !maps->children.empty());
    for (const XmlElement& map : maps->children) {
        const std::string name(map.attribute("name", ""));
        EXPECT_TRUE(game.assets->levelNameIsValidAndExists(name));
        // The catalogue answers with an enum value; nameOf turns it into the text that the map
        // file uses.
        EXPECT_EQ(nameOf(game.assets->GetTextureByName(name)), map.attribute("world", "")) << name;
    }
}

TEST(Assets, HeroesCanBeSeenInAllTheirSuitsAndWithAllTheirWeapons) {
    Catalogue game(CONTENT_DIR);
    game.load();
    // The lists of suits and weapons below come from this file, so it has to be read before they
    // are asked for.
    GearLists::readGear(Resources::xml("data/gear").value());
    for (const std::string_view name : enumNames(ENUM_HeroClass{})) {
        const auto heroClass = valueNamed<ENUM_HeroClass>(name).value();
        // One copy of the hero serves for all suits, as it is only searched and never changed.
        const SceneObject& hero = game.assets->getHeroTransformByName(name)->copy();
        for (const std::string& suit : GearLists::GetArmourList(heroClass)) {
            // Stops the test here, because the next line would use a template that is not there.
            ASSERT_TRUE(game.assets->checkArmourExists(suit)) << suit;
            for (const ShapeModel* piece : game.assets->getHeroArmourByName(suit)->copy().getAllBelow<ShapeModel>()) {
                const std::string& node = piece->object().name();
                // A piece of armour is matched to the hero by the name of its node, so each piece
                // that has a mesh needs a node of that name in the hero. Pieces without a mesh
                // have nothing to show and may lack one.
                EXPECT_TRUE(!piece->mesh || hero.find(node)) << suit << ": " << node;
            }
        }
        for (const std::string& weapon : GearLists::GetWeaponList(heroClass)) {
            ASSERT_TRUE(game.assets->checkWeaponExists(weapon)) << weapon;
            // Each weapon that can be sold needs a node called flash.
            EXPECT_TRUE(game.assets->getHeroWeaponByName(weapon)->copy().find("flash")) << weapon;
        }
    }
}

TEST(Assets, MaterialsHaveOneCopyOfEachKind) {
    const Catalogue game(CONTENT_DIR);
    const auto shell = Material::create("shell", "Custom/Model---Unlit");
    shell->setTexture("_MainTex", Texture::standIn());

    // Asking twice gives the same object, so all users of one material share its copy. The copy
    // keeps the texture but has a shader and a name of its own.
    const auto backface = game.assets->getBackfaceMaterial(*shell);
    EXPECT_EQ(backface, game.assets->getBackfaceMaterial(*shell));
    EXPECT_EQ(backface->name(), "shell_backface");
    EXPECT_EQ(backface->shaderName(), "Custom/DoubleSided");
    EXPECT_EQ(backface->texture(), shell->texture());

    const auto hit = game.assets->addHitMaterialToLookup(shell);
    EXPECT_EQ(hit, game.assets->addHitMaterialToLookup(shell));
    EXPECT_EQ(hit->number("Emissive Color"), 0.85f);
    EXPECT_EQ(hit->texture(), shell->texture());
    // The lookup holds both sides, the plain material under its own name and the hit one with _hit
    // added.
    EXPECT_EQ(game.assets->hitMaterialLookup["shell"], shell);
    EXPECT_EQ(game.assets->hitMaterialLookup["shell_hit"], hit);

    // An unknown shader gives null even for a material whose hit copy was made before.
    game.assets->hitShader = "Custom/Nowhere";
    EXPECT_EQ(game.assets->addHitMaterialToLookup(shell), nullptr);
}

// What the catalogue does with content of any kind.
class AssetsOf : public testing::Test {
protected:
    // Wraps the attributes in the smallest catalogue file that works. It must be written before
    // the Catalogue is made, whose constructor reads it.
    void writeCatalogue(std::string_view attributes, std::string_view children = "") const {
        content.write("templates/assets.xml",
                      fmt::format("<object name=\"assets\"><BruntkeepAssets {}>{}</BruntkeepAssets>"
                                  "</object>",
                                  attributes, children));
    }
    // An empty object is enough where only the name of a template counts.
    void writeTemplates(std::initializer_list<std::string_view> names) const {
        for (const std::string_view name : names) content.write(fmt::format("templates/{}.xml", name), "<object/>");
    }

    TestContent content;
};

TEST_F(AssetsOf, TemplatesAreFoundByNameAndTheMissingAreNamed) {
    // The eel is left out on purpose, as is the cape below, and wpn_pistol is listed twice, to
    // bring out the three complaints.
    writeTemplates({"enemies/sea/crab", "weapons/towers/gatling1", "wpn_pistol", "vest", "engineer", "helmet"});
    content.write("data/enemies.xml",
                  R"(<enemies><enemy name="crab" world="sea"/><enemy name="eel" world="sea"/></enemies>)");
    writeCatalogue(
        R"(heroWeapons="templates/wpn_pistol, templates/wpn_pistol" heroArmour="templates/vest, templates/cape"
        suit_engineerDefault="templates/helmet" hero_engineer="templates/engineer")");
    // Made before the catalogue so that it also hears what the constructor logs.
    const LogCapture log;
    Catalogue game(content.folder());
    BruntkeepAssets& assets = *game.assets;
    game.load();
    EXPECT_TRUE(log.has("heroArmour of BruntkeepAssets is \"templates/cape\"; expected the path of a template"));
    EXPECT_TRUE(log.has("the enemy eel has no template: templates/enemies/sea/eel"));
    EXPECT_TRUE(log.has("wpn added to assets twice: wpn_pistol"));

    // The last part of the path is the key: enemies/sea/crab is found as crab,
    // weapons/towers/gatling1 as gatling1.
    EXPECT_EQ(assets.getEnemyTransformByLookup("crab")->name(), "crab");
    EXPECT_EQ(assets.getTowerTransformByLookup("gatling1")->name(), "gatling1");
    EXPECT_EQ(assets.getHeroTransformByName("engineer")->name(), "engineer");
    // The suit comes from the attribute suit_engineerDefault, yet it is asked for by the hero's
    // name alone.
    EXPECT_THAT(assets.getHeroArmourSetByName("engineer"), ElementsAre(&Template::named("templates/helmet")));
    EXPECT_TRUE(assets.checkWeaponExists("wpn_pistol"));
    EXPECT_TRUE(assets.checkArmourExists("vest"));
    // Weapons and armour are kept apart, so the name of one is not found among the other.
    EXPECT_FALSE(assets.checkArmourExists("wpn_pistol"));

    // A missing name gives null, or an empty list for a set, and each of these calls logs its own
    // message, checked in the loop below.
    EXPECT_EQ(assets.getTowerTransformByLookup("gatling9"), nullptr);
    EXPECT_EQ(assets.getEnemyTransformByLookup("eel"), nullptr);
    EXPECT_EQ(assets.getHeroWeaponByName("sword"), nullptr);
    EXPECT_EQ(assets.getHeroArmourByName("shield"), nullptr);
    EXPECT_EQ(assets.getHeroTransformByName("wizard"), nullptr);
    EXPECT_THAT(assets.getHeroArmourSetByName("wizard"), IsEmpty());
    EXPECT_EQ(assets.getMaterialByName("gold"), nullptr);
    for (const auto message :
         {"bad tower lookup: gatling9", "bad enemy lookup: eel", "getWeaponByName > key not found: sword",
          "getArmourByName > key not found: shield", "could not get hero transform for name: wizard",
          "getArmourSetByName > key not found: wizard", "could not find material: gold"})
        EXPECT_TRUE(log.has(message)) << message;
}

TEST_F(AssetsOf, AnEmptyObjectStandsInForATemplateThatIsNotMadeYet) {
    writeCatalogue("");
    const Catalogue game(content.folder());
    const LogCapture log;
    // The reference tests as false, yet using it yields an empty object with the name of the
    // field. Two uses leave a single error in the log.
    EXPECT_FALSE(game.assets->fx_basicShield);
    for (int time = 0; time < 2; ++time) EXPECT_EQ(game.assets->fx_basicShield->copy().name(), "fx_basicShield");
    EXPECT_THAT(log.texts(LogLevel::Error), ElementsAre(HasSubstr("'fx_basicShield'")));
}

TEST_F(AssetsOf, MissionsHaveTheirSheetsInPlaceOfTheMenus) {
    writeCatalogue("");
    // Each sheet has one sprite named after it, so that loaded() can tell from the sprites which
    // sheets are in.
    for (const auto sheet : {"ui_01", "ui_inGame_A", "ui_title"})
        content.writeSheet(sheet,
                           fmt::format("<SubTexture name=\"of_{}\" x=\"0\" y=\"0\" width=\"8\" height=\"8\"/>", sheet));
    const Catalogue game(content.folder());
    const auto loaded = [] {
        std::string names;
        for (const auto sheet : {"ui_01", "ui_inGame_A", "ui_title"})
            if (RVAtlasLoader::checkSpriteExists(fmt::format("of_{}", sheet))) names += fmt::format("{} ", sheet);
        return names;
    };
    // The constructor alone has brought in ui_01, the sheet of the menus; the title sheet comes on
    // top of it.
    EXPECT_EQ(loaded(), "ui_01 ");
    BruntkeepAssets::LoadTitleTextures();
    EXPECT_EQ(loaded(), "ui_01 ui_title ");
    BruntkeepAssets::UnloadTitleTextures();
    // Loading the mission sheet puts ui_01 away, and unloading it below brings ui_01 back.
    BruntkeepAssets::LoadMissionTextures();
    EXPECT_EQ(loaded(), "ui_inGame_A ");
    BruntkeepAssets::UnloadMissionTextures();
    EXPECT_EQ(loaded(), "ui_01 ");
}

TEST_F(AssetsOf, SpritesCanBeTrimmed) {
    writeCatalogue("");
    // The band spans u from 0.25 to 0.75 and v from 0.5 to 0.75.
    content.writeSheet("ui_01", R"(<SubTexture name="gBand" x="64" y="64" width="128" height="64"/>)");
    const Catalogue game(content.folder());
    // Each share is cut from the size at its own side. Of the width 0.5, a quarter goes on the
    // left, 0.25 + 0.125 = 0.375, and half on the right, 0.75 - 0.25 = 0.5. Of the height 0.25,
    // the top loses 0.0625 and the bottom 0.125, which leaves 0.6875 and 0.625.
    BruntkeepAssets::contractUVsHorizontal("gBand", 0.25f, 0.5f);
    BruntkeepAssets::contractUVsVertical("gBand", 0.25f, 0.5f);
    // A name without a sprite is passed over.
    BruntkeepAssets::contractUVsVertical("gNothing", 1, 1);
    // The sheet is 256 wide; v counts up from its lower edge.
    EXPECT_THAT(RVAtlasLoader::getSpriteNamed("gBand")->getUVs(0),
                ElementsAre(Vec2(0.375f, 0.6875f), Vec2(0.5f, 0.6875f), Vec2(0.375f, 0.625f), Vec2(0.5f, 0.625f)));
}

TEST_F(AssetsOf, HeroesKnowTheirVoicesByOccasion) {
    writeCatalogue("");
    const std::filesystem::path sound = CONTENT_DIR "/Sound/uiNotice.wav";
    // The folder names are the occasions. The spelling afterkilling differs from the key
    // afterKilling, under which its file must still turn up.
    for (const auto file : {"greeting/hello", "greeting/hi", "afterkilling/ha", "specialCase/what"}) {
        const std::filesystem::path target = content.folder() / "hero_voices/recon" / (std::string(file) + ".wav");
        std::filesystem::create_directories(target.parent_path());
        std::filesystem::copy_file(sound, target);
    }
    Catalogue game(content.folder());
    game.load();
    EXPECT_THAT(game.assets->heroChatter["recon"]["greeting"], ElementsAre("hello", "hi"));
    EXPECT_THAT(game.assets->heroChatter["recon"]["afterKilling"], ElementsAre("ha"));
    // Three folders make twelve entries, so an occasion is listed even when it has no file.
    EXPECT_THAT(game.assets->heroChatter["recon"], SizeIs(12));
    // A file in a folder that is no known occasion is still loaded as a sound.
    EXPECT_NE(RVSoundManager::instance()->getSoundObjByName("what"), nullptr);
}

TEST(Assets, GearIsOnlyGivenUpWhenAllThatIsSoldIsThere) {
    Catalogue game(CONTENT_DIR);
    const LogCapture log;
    // A reference to the hook itself, not a copy, so that it follows what each readGear below puts
    // there.
    const auto& isLost = gameDataHooks().isGearLost;
    game.load();
    // An empty shop must not make everything the player owns count as lost.
    GE_GameData::readGear({});
    EXPECT_FALSE(isLost("wpn_pistol_ofOld")) << "nobody knows yet what is sold";
    // This reads the real shop, and from here on a name that is not sold counts as lost.
    game.run(GE_GameData::init());
    EXPECT_TRUE(isLost("wpn_pistol_ofOld"));
    EXPECT_FALSE(isLost("wpn_pistol_flux"));
    EXPECT_FALSE(isLost("reconArmour_cheese"));

    XmlElement shop = Resources::xml("data/gear").value();
    // Now the shop sells a weapon that has no template. The list can no longer be relied on, so
    // even the old pistol is kept.
    shop.children.front().attributes.back().second += " wpn_mgun_misspelt";
    GE_GameData::readGear(shop);
    EXPECT_FALSE(isLost("wpn_pistol_ofOld"));
}

}  // namespace
