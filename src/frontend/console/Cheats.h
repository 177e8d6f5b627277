// What the console and the developer menu have in common.
#pragma once

namespace Cheats {

void completeTeam();  // hires somebody of each class that is missing
void hireBestTeam();  // in place of the team and all gear: one hero of each class, experienced, with the best there is
void giveEverybodyXP(int xp);

}  // namespace Cheats
