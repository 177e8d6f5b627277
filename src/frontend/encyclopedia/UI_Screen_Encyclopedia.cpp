/*
 * Gives the encyclopedia its menu screen: textures are loaded before the base class opens it and
 * unloaded before the base class closes it, an Encyclopedia object fills it, and the way back
 * leads to the level select.
 */
#include "frontend/encyclopedia/UI_Screen_Encyclopedia.h"

#include "framework/screens/UI_MenuSystem.h"
#include "frontend/encyclopedia/Encyclopedia.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

void UI_Screen_Encyclopedia::openScreen() {
    BruntkeepAssets::LoadEncyclopediaTextures();
    UI_Screen_BaseBruntkeepMenuScreen::openScreen();
}

void UI_Screen_Encyclopedia::closeScreen() {
    BruntkeepAssets::UnloadEncyclopediaTextures();
    UI_Screen_BaseBruntkeepMenuScreen::closeScreen();
}

void UI_Screen_Encyclopedia::createScreenArrangement() {
    createBaseElementsWithScreenTitle("ENCYCLOPEDIA", false, false);
    createCustomObject<Encyclopedia>("Encyclopedia")->InitEncyclopedia(*this);
}

void UI_Screen_Encyclopedia::goBackHandler() { UI_MenuSystem::instance()->openUIScreen("levelSelect"); }
