#include "hud/screen/TowerMenus.h"

void TowerMenus::onOpen() {}
void TowerMenus::onStep() {}
void TowerMenus::onClose() {}
void TowerMenus::setTowerSelection(GE_BaseTower&) {}
void TowerMenus::closeMenu() {}
