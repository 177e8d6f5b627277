#include "hud/screen/MissionControls.h"

void MissionControls::onOpen() {}
void MissionControls::onStep() {}
void MissionControls::onClose() {}
void MissionControls::showFastForward() {}
void MissionControls::EnableFF(bool) {}
void MissionControls::pauseGame() {}
void MissionControls::resumeGame() {}
