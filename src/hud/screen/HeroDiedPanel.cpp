#include "hud/screen/HeroDiedPanel.h"

#include "driver/GE_Main.h"
#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "framework/tools/RVTools.h"
#include "gamedata/GE_GameData.h"
#include "hud/screen/UI_Screen_Gameplay.h"

void HeroDiedPanel::OpenHeroDiedPanel(const HeroRecord& hero) {
    logInfo(">>> open hero died panel");
    screen.EnableFF(false);
    GE_Main::instance()->engineTimeScaleMultiplier = 0.0f;
    stopsTime = true;

    const Random::ForLooks numbers;
    if (panel) panel->destruct();
    panel = screen.createCustomObject<UIO_BaseDeadCell>("Dead hero");
    panel->BuildDeadPanel(hero, {.title = RVTools::ToUpper(hero->heroName()) + " WAS KILLED",
                                 .message = GE_GameData::GetRandomHeroDiedMessage(),
                                 .answer = "CONTINUE",
                                 .act = [this] { closeHeroDiedPopup(); }});
    panel->setLz(-600.0f);
}

void HeroDiedPanel::closeHeroDiedPopup() {
    if (panel) panel->destruct();
    onStep();
}

// However the panel went: the match may have been decided meanwhile.
void HeroDiedPanel::onStep() {
    if (!stopsTime || panel) return;
    stopsTime = false;
    GE_Main::instance()->engineTimeScaleMultiplier = 1.0f;
}
