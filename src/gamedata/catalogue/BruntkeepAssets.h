// The asset catalogue: every template, material, sound and sprite sheet that the game's code uses by name.
//
// What it refers to is written in templates/assets. It is loaded in steps when the game starts; after that it only
// looks things up. Screens ask it for their sprite sheets when they open, and hand them back when they close.
#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/render/Material.h"
#include "engine/scene/Template.h"
#include "framework/sounds/SfxItem.h"
#include "framework/tools/Palette.h"
#include "gamedata/kinds/GroundKinds.h"

class Routine;

// One of the catalogue's templates. While the content has none for it, an empty object stands in, and says so once.
class AssetTemplate {
public:
    AssetTemplate() = default;
    explicit AssetTemplate(std::string_view path) : path(path) {}

    operator const Template&() const { return Template::named(path); }
    const Template* operator->() const { return &Template::named(path); }
    explicit operator bool() const { return Template::exists(path); }

private:
    std::string path;
};
Expected readField(const FieldText& given, AssetTemplate& value);

using TemplateList = std::vector<const Template*>;  // without gaps

struct SoundEffectsList {
    SfxItem sfx_uiPositive{"UI Sounds_2", 1.0f}, sfx_uiNegative{"UI Sounds_1", 1.0f};
    SfxItem sfx_uiCoins, sfx_uiSkillUp, sfx_uiSubtleClick, sfx_uiNotice, sfx_uiWarning, sfx_uiShuffle;
    SfxItem sfx_pause, sfx_selectTower, sfx_buildTower, sfx_useAbility, sfx_bringItOn, sfx_quit;
    SfxItem sfx_gainXp, sfx_levelUp, sfx_rankStars;

    void fields(Fields& f);
};

class BruntkeepAssets : public Component, public Palette {
public:
    static BruntkeepAssets* instance() { return _instance.get(); }  // none before initialInit
    static const SoundEffectsList& sfx();

    static constexpr bool CONST_2X_ENABLED = true;
    static constexpr bool CONST_2X_DISABLED = false;

    // start-up
    void initialInit();  // what the first loading screen needs
    Routine init();      // everything else, a step a frame, up to a progress of 100

    // sprite sheets of single screens
    static void LoadMissionTextures();  // in place of the menus' sheet
    static void UnloadMissionTextures();
    static void LoadHeroViewTextures();
    static void UnloadHeroViewTextures();
    static void LoadTitleTextures();
    static void UnloadTitleTextures();
    static void LoadCreditsTextures();
    static void UnloadCreditsTextures();
    static void LoadEncyclopediaTextures();
    static void UnloadEncyclopediaTextures();

    // Templates by name. None, with a message, when there is no such thing.
    const Template* getTowerTransformByLookup(std::string_view name) const;
    const Template* getEnemyTransformByLookup(std::string_view name) const;
    const Template* getHeroWeaponByName(std::string_view name) const;
    const Template* getHeroArmourByName(std::string_view name) const;
    const Template* getHeroTransformByName(std::string_view className) const;
    const TemplateList& getHeroArmourSetByName(std::string_view className) const;  // what a hero wears; may be empty
    bool checkWeaponExists(std::string_view name) const;                           // without a message
    bool checkArmourExists(std::string_view name) const;

    // levels
    GROUND_TEXTURE GetTextureByName(std::string_view level) const;  // the world it lies in
    const Template& getLevelByName(std::string_view level) const;
    bool levelNameIsValidAndExists(std::string_view level) const;
    bool hasMap(std::string_view level) const;  // some missions are announced before their battlefield is found

    // materials; the copies are made when they are first asked for
    std::shared_ptr<Material> getMaterialByName(std::string_view name) const;
    std::shared_ptr<Material> getBackfaceMaterial(const Material& material);  // seen from both sides
    std::shared_ptr<Material> addHitMaterialToLookup(const std::shared_ptr<Material>& material);  // flashing; or none

    // Voices: loads them and gives their sounds' names.
    void loadHeroChatterForClass(std::string_view className);
    std::vector<std::string> loadHeroChatterForType(std::string_view className, std::string_view chatterType);

    // Trims a sprite's edges by shares of its size, so that neighbours in the sheet don't shine through.
    static void contractUVsHorizontal(std::string_view spriteName, float inLeft, float inRight);
    static void contractUVsVertical(std::string_view spriteName, float inTop, float inBottom);

    void fields(Fields& f) override;

    // What follows is content.

    // general
    std::shared_ptr<Texture> test;
    SoundEffectsList soundEffects;
    AssetTemplate gameIntro;
    Color color_fx_shockBolts, color_fx_flux;
    Color color_phys = gcol_dmgImpact, color_en = gcol_dmgEnergy, color_fire = gcol_dmgFire;

    // materials and shaders
    std::vector<std::shared_ptr<Material>> materialLookups;
    std::shared_ptr<Material> sc_enviro_atlas, mat_horrorExplosion, mat_unit_undicovered;
    std::shared_ptr<Material> mat_fx_colorgeo_ADD, mat_fx_colorgeo_NORM, mat_fx_rim, mat_transWhite, mat_stealth;
    std::shared_ptr<Material> mat_villain, mat_impact, mat_electro, mat_fire, mat_quatum, mat_glowRed;
    std::shared_ptr<Material> mat_bombardierHead, mat_saboteurBackpack, mat_explosion3;
    std::string hitShader, deadUnitDisolveShaderDiffuse, deadUnitDisolveShaderTransparent, deadUnitDoubleSidedShader;
    std::string legacyTransparentShader;
    std::shared_ptr<Texture> deadUnitDisolveTexture;
    AssetTemplate weaponLight;

    // menus and map screens
    AssetTemplate worldMap_steamCrust, mapMarker, mapMarkerPassed, mapMarkerLocked, screenLayout_missionView;
    AssetTemplate planetPrefabSteamcrust, planetPrefabHorror, TEMP_hero_engineerBackpack;
    std::vector<std::string> horrorLevels, steamLevels;

    // effects
    AssetTemplate smallShadow, fx_fluxReverser, fx_basicShield, fx_lootCollect, fx_fireBlob, fx_fireBlobBig;
    AssetTemplate fx_brightEnergyLine, fx_explosionHemisphere, fx_explosionFullSphere, fx_groundSmokeSplash;
    AssetTemplate fx_particleExplosionImpact, fx_particleExplosionElectro, fx_particleExplosionFire;
    AssetTemplate fx_particleExplosionHorror, falloffCylinder_rimFX, blackPlane;
    TemplateList splatter_blood;

    // ground
    AssetTemplate ground_steamcrust, ground_horror, ground_robo;

    // units
    AssetTemplate revuriza_hq, revuriza_tank, revuriza_chopper, revuriza_defenderMine;
    TemplateList revuriza_velocadrones;  // by level
    AssetTemplate misc_scientistTentacle;
    AssetTemplate hero_recon, hero_saboteur, hero_rocketeer, hero_engineer, hero_assault, hero_bombardier,
        hero_scientist;
    AssetTemplate tower_installPoint, delayedTowerDeployment;

    // hero gear: suits are models that are put on the bare body
    TemplateList suit_reconDefault, suit_saboteurDefault, suit_rocketeerDefault, suit_engineerDefault;
    TemplateList suit_assaultDefault, suit_bombadierDefault, suit_scientistDefault;
    TemplateList lightHeroSuitB, mediumHeroSuitB, heavyHeroSuitB;
    TemplateList heroWeapons, heroArmour;
    AssetTemplate offHandTool_repairGun;

    // debris
    TemplateList shrap_steamCrust_pinata, shrap_steamCrust_fish, shrap_steamCrust_crustacean,
        shrap_steamCrust_goldArmor;
    TemplateList shrap_horror_meaty, shrap_hero, shrap_mechanical;
    AssetTemplate shrap_impactBulletCasing, shrap_energyBulletCasing;

    // forces, weapons and projectiles
    AssetTemplate dynForce_fluxShockwave, dynForce_satCannon, dynForce_disruptionField, dynForce_quantumField;
    AssetTemplate dynForce_cloakingField, enemywpn_tankCannonA, enemywpn_acDoubleBarrel;
    AssetTemplate projectile_fireBomb, projectile_electroBomb, projectile_impactBomb, projectile_LRM;
    AssetTemplate projectile_landMine, projectile_fireMine, lootCoin;

    // pieces of the interface
    AssetTemplate ui_selectionRing, ui_selectionRingUnit, ui_groundTipMarker, ui_rangeDisplay;
    AssetTemplate ui_towerBuildCard, ui_towerRepairCard, ui_towerUpgradeCard, ui_towerSellCard;
    AssetTemplate ui_heroPortrait, ui_hqHealthBar, ui_heroAbility, ui_hqButton, ui_hqInventoryObj;
    AssetTemplate ui_unitDisplayPanel, ui_verticalPercentageBar, ui_wpndmgPie, ui_towerBuildInfo, ui_tipBox;
    AssetTemplate screenHUD_cashWaveBG, screenHUD_nextWaveBtn, screenHUD_enemyMark;
    AssetTemplate mapHUD_destinationLocator, mapHUD_labeledMarker, mapHUD_incomingDeployment, mapHUD_enemySeekerMarker;
    AssetTemplate mapHUD_markEnemyDisplay, mapHUD_groundTargetWarningBlip;

    // What start-up and the calls above build from it, by name.
    template <class Value>
    using ByName = std::map<std::string, Value, std::less<>>;

    ByName<const Template*> enemyPrefabs;
    ByName<std::shared_ptr<Material>> hitMaterialLookup;
    ByName<ByName<std::vector<std::string>>> heroChatter;  // by class and occasion: sounds' names

private:
    std::string mapOf(std::string_view level) const;
    void buildGearLookups();
    void buildUnitLookups();

    inline static Ref<BruntkeepAssets> _instance;

    ByName<std::shared_ptr<Material>> _materialLookup, _backfaceMaterials;
    ByName<const Template*> _heroWeaponsDictionary, _heroArmourDictionary;
    ByName<const TemplateList*> _armourSets;
};
