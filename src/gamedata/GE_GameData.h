// What the game knows about itself and about its player, under one name.
//
// Each group has a header of its own; files that need one or two of them include those ("Progress::getNumGems()" is the
// same as "GE_GameData::getNumGems()"). The tables are built once at start-up from content/data and never change. The
// progress is that of the current save slot.
#pragma once

#include "gamedata/kinds/GearLists.h"
#include "gamedata/kinds/LevelList.h"
#include "gamedata/kinds/Product.h"
#include "gamedata/kinds/Skills.h"
#include "gamedata/kinds/TowerTable.h"
#include "gamedata/player/Armoury.h"
#include "gamedata/player/Bulletins.h"
#include "gamedata/player/HeroTeam.h"
#include "gamedata/player/Progress.h"
#include "gamedata/player/SaveSlots.h"

class Routine;
class Template;
enum class GROUND_TEXTURE;

enum class ENUM_INPUTMODE { leftClick, RTS };

class GE_GameData : public Product,
                    public GearLists,
                    public LevelList,
                    public Skills,
                    public TowerTable,
                    public Armoury,
                    public Bulletins,
                    public HeroTeam,
                    public Progress,
                    public SaveSlots {
public:
    static Routine init();  // a table a frame, up to a progress of 100; fails with a message for the player
    static ENUM_INPUTMODE getInputMode();
    static void setInputMode(ENUM_INPUTMODE mode);
    static const Template* GetPlanetPrefab(GROUND_TEXTURE world);  // none if it has no planet
};
