/*
 * Registers the scene classes of the game data with Classes, each under a string that equals its
 * type's name. The string is written by hand, so renaming a type leaves it as it was.
 */
#include "gamedata/GameDataClasses.h"

#include "engine/scene/Classes.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/levels/GE_LevelArrangement.h"
#include "gamedata/levels/GE_SetPiece_MovingWater.h"
#include "gamedata/levels/GroundShapes.h"

void registerGameDataClasses() {
    Classes::add<BruntkeepAssets>("BruntkeepAssets");
    Classes::add<GE_BaseScenery>("GE_BaseScenery");
    Classes::add<GE_EditorWayPoint>("GE_EditorWayPoint");
    Classes::add<GE_LevelArrangement>("GE_LevelArrangement");
    Classes::add<GE_SetPiece_MovingWater>("GE_SetPiece_MovingWater");
    Classes::add<GE_TowerPlacement>("GE_TowerPlacement");
    Classes::add<GroundPicture>("GroundPicture");
    Classes::add<GroundPond>("GroundPond");
    Classes::add<GroundTile>("GroundTile");
}
