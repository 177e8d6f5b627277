// Puts back what this room keeps for the whole process: the chosen save slot, the options, the frame's times, what is
// known of the screen, sheets and fonts, and what the game handed in. Tests call it first, so that none depends on
// another's leftovers; the engine puts back its own rooms when it ends.
#pragma once

void resetFramework();
