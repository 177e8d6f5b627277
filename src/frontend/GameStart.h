// Ties the game's rooms together before it starts.
#pragma once

// Tells templates the game's component classes, the menu system its screens, and the lower rooms what they need to know
// of the higher ones.
void connectGame();
