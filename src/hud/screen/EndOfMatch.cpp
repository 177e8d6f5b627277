#include "hud/screen/EndOfMatch.h"

void EndOfMatch::onOpen() {}
void EndOfMatch::onStep() {}
void EndOfMatch::onClose() {}
void EndOfMatch::setEndMatch(bool, int) {}
bool EndOfMatch::goOn() { return false; }
