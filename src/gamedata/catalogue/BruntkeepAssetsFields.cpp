// The names under which templates/assets fills the catalogue.
#include "engine/scene/Fields.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

Expected readField(const FieldText& given, AssetTemplate& value) {
    if (!Template::exists(given.text)) return "the path of a template";
    value = AssetTemplate(given.text);
    return {};
}

// Each key must match the one the content uses, so a member and its key are renamed together with
// the content. Only sfx_uiPositive and sfx_uiNegative start with a sound from their initializers;
// the others are default-made items until a read fills them.
void SoundEffectsList::fields(Fields& f) {
    f("sfx_uiPositive", sfx_uiPositive);
    f("sfx_uiNegative", sfx_uiNegative);
    f("sfx_uiCoins", sfx_uiCoins);
    f("sfx_uiSkillUp", sfx_uiSkillUp);
    f("sfx_uiSubtleClick", sfx_uiSubtleClick);
    f("sfx_uiNotice", sfx_uiNotice);
    f("sfx_uiWarning", sfx_uiWarning);
    f("sfx_uiShuffle", sfx_uiShuffle);
    f("sfx_pause", sfx_pause);
    f("sfx_selectTower", sfx_selectTower);
    f("sfx_buildTower", sfx_buildTower);
    f("sfx_useAbility", sfx_useAbility);
    f("sfx_bringItOn", sfx_bringItOn);
    f("sfx_quit", sfx_quit);
    f("sfx_gainXp", sfx_gainXp);
    f("sfx_levelUp", sfx_levelUp);
    f("sfx_rankStars", sfx_rankStars);
}

// Visits the content members in the order of the header, in three ways: single templates go
// through one, template lists through list, and everything else straight to f. A new content
// member needs a line here as well as its declaration, or the content can't fill it. Keys repeat
// the members' spelling letter for letter, odd spellings included.
void BruntkeepAssets::fields(Fields& f) {
    // A template that the content doesn't have yet is reported under its field's name.
    const auto one = [&](std::string_view name, AssetTemplate& value) {
        // This has to come before the read. When the read is refused, the path is still the
        // field's own name: ground_robo then holds "ground_robo", its bool conversion asks whether
        // a template of that name exists, and any use passes that name to Template::named. It also
        // drops a path left from an earlier pass.
        value = AssetTemplate(name);
        f(name, value);
    };
    // Keeps the promise of TemplateList that it has no gaps, so that users can follow each pointer
    // without a check.
    const auto list = [&](std::string_view name, TemplateList& values) {
        f(name, values);
        // Must follow the read, which may leave null entries. The order stays but later entries
        // move up: of three with the middle one null, two remain, and the former third is now at
        // index 1.
        std::erase(values, nullptr);
    };

    f("test", test);
    // A nested object with keys of its own, those in SoundEffectsList::fields.
    f("soundEffects", soundEffects);
    one("gameIntro", gameIntro);
    f("color_fx_shockBolts", color_fx_shockBolts);
    f("color_fx_flux", color_fx_flux);
    // This colour and the two after it start as the palette's damage colours, so a value read here
    // replaces a usable default.
    f("color_phys", color_phys);
    f("color_en", color_en);
    f("color_fire", color_fire);

    // materials and shaders
    f("materialLookups", materialLookups);
    // The same clean-up as in list, written out because that helper takes only template pointers
    // and these are shared materials.
    std::erase(materialLookups, nullptr);
    f("sc_enviro_atlas", sc_enviro_atlas);
    f("mat_horrorExplosion", mat_horrorExplosion);
    f("mat_unit_undicovered", mat_unit_undicovered);
    f("mat_fx_colorgeo_ADD", mat_fx_colorgeo_ADD);
    f("mat_fx_colorgeo_NORM", mat_fx_colorgeo_NORM);
    f("mat_fx_rim", mat_fx_rim);
    f("mat_transWhite", mat_transWhite);
    f("mat_stealth", mat_stealth);
    f("mat_villain", mat_villain);
    f("mat_impact", mat_impact);
    f("mat_electro", mat_electro);
    f("mat_fire", mat_fire);
    f("mat_quatum", mat_quatum);
    f("mat_glowRed", mat_glowRed);
    f("mat_bombardierHead", mat_bombardierHead);
    f("mat_saboteurBackpack", mat_saboteurBackpack);
    f("mat_explosion3", mat_explosion3);
    // Shaders are held as names, not as loaded objects, and are empty strings until something is
    // read.
    f("hitShader", hitShader);
    f("deadUnitDisolveShaderDiffuse", deadUnitDisolveShaderDiffuse);
    f("deadUnitDisolveShaderTransparent", deadUnitDisolveShaderTransparent);
    f("deadUnitDoubleSidedShader", deadUnitDoubleSidedShader);
    f("legacyTransparentShader", legacyTransparentShader);
    f("deadUnitDisolveTexture", deadUnitDisolveTexture);
    one("weaponLight", weaponLight);

    // menus and map screens
    one("worldMap_steamCrust", worldMap_steamCrust);
    one("mapMarker", mapMarker);
    one("mapMarkerPassed", mapMarkerPassed);
    one("mapMarkerLocked", mapMarkerLocked);
    one("screenLayout_missionView", screenLayout_missionView);
    one("planetPrefabSteamcrust", planetPrefabSteamcrust);
    one("planetPrefabHorror", planetPrefabHorror);
    one("TEMP_hero_engineerBackpack", TEMP_hero_engineerBackpack);
    // Level names are plain strings: unlike the templates around them, they are not checked
    // against anything here.
    f("horrorLevels", horrorLevels);
    f("steamLevels", steamLevels);

    // effects
    one("smallShadow", smallShadow);
    one("fx_fluxReverser", fx_fluxReverser);
    one("fx_basicShield", fx_basicShield);
    one("fx_lootCollect", fx_lootCollect);
    one("fx_fireBlob", fx_fireBlob);
    one("fx_fireBlobBig", fx_fireBlobBig);
    one("fx_brightEnergyLine", fx_brightEnergyLine);
    one("fx_explosionHemisphere", fx_explosionHemisphere);
    one("fx_explosionFullSphere", fx_explosionFullSphere);
    one("fx_groundSmokeSplash", fx_groundSmokeSplash);
    one("fx_particleExplosionImpact", fx_particleExplosionImpact);
    one("fx_particleExplosionElectro", fx_particleExplosionElectro);
    one("fx_particleExplosionFire", fx_particleExplosionFire);
    one("fx_particleExplosionHorror", fx_particleExplosionHorror);
    one("falloffCylinder_rimFX", falloffCylinder_rimFX);
    one("blackPlane", blackPlane);
    // A list that ends up empty is legal, so code that picks an entry has to look at the size
    // first.
    list("splatter_blood", splatter_blood);

    // ground
    one("ground_steamcrust", ground_steamcrust);
    one("ground_horror", ground_horror);
    one("ground_robo", ground_robo);

    // units
    one("revuriza_hq", revuriza_hq);
    one("revuriza_tank", revuriza_tank);
    one("revuriza_chopper", revuriza_chopper);
    one("revuriza_defenderMine", revuriza_defenderMine);
    // The position in this list stands for the level, so the order in the content matters, and a
    // dropped null entry moves the later levels down by one.
    list("revuriza_velocadrones", revuriza_velocadrones);
    one("misc_scientistTentacle", misc_scientistTentacle);
    one("hero_recon", hero_recon);
    one("hero_saboteur", hero_saboteur);
    one("hero_rocketeer", hero_rocketeer);
    one("hero_engineer", hero_engineer);
    one("hero_assault", hero_assault);
    one("hero_bombardier", hero_bombardier);
    one("hero_scientist", hero_scientist);
    one("tower_installPoint", tower_installPoint);
    one("delayedTowerDeployment", delayedTowerDeployment);

    // hero gear
    list("suit_reconDefault", suit_reconDefault);
    list("suit_saboteurDefault", suit_saboteurDefault);
    list("suit_rocketeerDefault", suit_rocketeerDefault);
    list("suit_engineerDefault", suit_engineerDefault);
    list("suit_assaultDefault", suit_assaultDefault);
    // The key lacks the r that hero_bombardier has before the d. Member, key and content have to
    // agree on this spelling.
    list("suit_bombadierDefault", suit_bombadierDefault);
    list("suit_scientistDefault", suit_scientistDefault);
    list("lightHeroSuitB", lightHeroSuitB);
    list("mediumHeroSuitB", mediumHeroSuitB);
    list("heavyHeroSuitB", heavyHeroSuitB);
    // Only the raw lists are read here. The dictionaries that find gear by name are not fields;
    // they are built from the loaded content afterwards.
    list("heroWeapons", heroWeapons);
    list("heroArmour", heroArmour);
    one("offHandTool_repairGun", offHandTool_repairGun);

    // debris
    list("shrap_steamCrust_pinata", shrap_steamCrust_pinata);
    list("shrap_steamCrust_fish", shrap_steamCrust_fish);
    list("shrap_steamCrust_crustacean", shrap_steamCrust_crustacean);
    list("shrap_steamCrust_goldArmor", shrap_steamCrust_goldArmor);
    list("shrap_horror_meaty", shrap_horror_meaty);
    list("shrap_hero", shrap_hero);
    list("shrap_mechanical", shrap_mechanical);
    one("shrap_impactBulletCasing", shrap_impactBulletCasing);
    one("shrap_energyBulletCasing", shrap_energyBulletCasing);

    // forces, weapons and projectiles
    one("dynForce_fluxShockwave", dynForce_fluxShockwave);
    one("dynForce_satCannon", dynForce_satCannon);
    one("dynForce_disruptionField", dynForce_disruptionField);
    one("dynForce_quantumField", dynForce_quantumField);
    one("dynForce_cloakingField", dynForce_cloakingField);
    one("enemywpn_tankCannonA", enemywpn_tankCannonA);
    one("enemywpn_acDoubleBarrel", enemywpn_acDoubleBarrel);
    one("projectile_fireBomb", projectile_fireBomb);
    one("projectile_electroBomb", projectile_electroBomb);
    one("projectile_impactBomb", projectile_impactBomb);
    one("projectile_LRM", projectile_LRM);
    one("projectile_landMine", projectile_landMine);
    one("projectile_fireMine", projectile_fireMine);
    one("lootCoin", lootCoin);

    // pieces of the interface
    one("ui_selectionRing", ui_selectionRing);
    one("ui_selectionRingUnit", ui_selectionRingUnit);
    one("ui_groundTipMarker", ui_groundTipMarker);
    one("ui_rangeDisplay", ui_rangeDisplay);
    one("ui_towerBuildCard", ui_towerBuildCard);
    one("ui_towerRepairCard", ui_towerRepairCard);
    one("ui_towerUpgradeCard", ui_towerUpgradeCard);
    one("ui_towerSellCard", ui_towerSellCard);
    one("ui_heroPortrait", ui_heroPortrait);
    one("ui_hqHealthBar", ui_hqHealthBar);
    one("ui_heroAbility", ui_heroAbility);
    one("ui_hqButton", ui_hqButton);
    one("ui_hqInventoryObj", ui_hqInventoryObj);
    one("ui_unitDisplayPanel", ui_unitDisplayPanel);
    one("ui_verticalPercentageBar", ui_verticalPercentageBar);
    one("ui_wpndmgPie", ui_wpndmgPie);
    one("ui_towerBuildInfo", ui_towerBuildInfo);
    one("ui_tipBox", ui_tipBox);
    one("screenHUD_cashWaveBG", screenHUD_cashWaveBG);
    one("screenHUD_nextWaveBtn", screenHUD_nextWaveBtn);
    one("screenHUD_enemyMark", screenHUD_enemyMark);
    one("mapHUD_destinationLocator", mapHUD_destinationLocator);
    one("mapHUD_labeledMarker", mapHUD_labeledMarker);
    one("mapHUD_incomingDeployment", mapHUD_incomingDeployment);
    one("mapHUD_enemySeekerMarker", mapHUD_enemySeekerMarker);
    one("mapHUD_markEnemyDisplay", mapHUD_markEnemyDisplay);
    one("mapHUD_groundTargetWarningBlip", mapHUD_groundTargetWarningBlip);
}
