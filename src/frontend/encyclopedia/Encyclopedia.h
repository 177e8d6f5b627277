// The company's encyclopedia: on the right a list of topics, on the left what there is to read about the chosen one.
//
// Menus and articles are files in content/Encyclopedia; docs/encyclopedia.md tells how to write them. Heroes, towers
// and enemies list themselves, as far as the player knows them, and stand there to be looked at from all sides.
#pragma once

#include <array>
#include <string>
#include <string_view>

#include "framework/widgets/UIO_VerticalItemList.h"
#include "gamedata/kinds/HeroClasses.h"

class GE_BaseUnit;
class UIO_EncyclopediaListItem;
class UI_Screen_BaseBruntkeepMenuScreen;
struct TowerKind;

class Encyclopedia : public RVBaseObject {
public:
    inline static bool unlockEverything = false;  // for the console; until the game ends

    void InitEncyclopedia(UI_Screen_BaseBruntkeepMenuScreen& screen);
    void ResetLastRotation() { lastRotation = startRotation; }  // for the next model

    enum class ContentList {
        INVALID = -1,  // a menu
        Heroes,
        Weapons,  // these two have nothing to list yet
        Armour,
        Towers,
        SteamcrustEnemies,
        HorrorEnemies,
        RobotEnemies
    };

private:
    // frames
    void createListFrame();
    void createEntryFrame();
    void setTitle(UIO_SlicedPanel& frame, std::string_view title, std::string_view font, const Color& color);

    // the way through the topics
    void choose(const UIO_EncyclopediaListItem& item);
    bool GetEncyclopediaItem(const UIO_EncyclopediaListItem* item);  // none: the menu where the player is
    void GetPreviousPath();
    void ListGoBack();
    void markChosen();

    // the list (ContentLists.cpp)
    struct Row {
        std::string id, title, icon;
        float inset = 0.0f;  // in steps
    };
    void DisplayMenuList(const XmlElement& document, std::string_view title);
    void DisplayContentList(const XmlElement& list, std::string_view title);
    void ListHeroClasses();
    void ListTowers();
    void ListEnemies(std::string_view exceptions);
    void beginList(std::string_view title);
    void addRow(const Row& row);
    void endList();

    // the entry
    void RemoveEntryContents();
    void DisplayEncyclopediaInformation(const XmlElement& document);  // an article (Article.cpp)
    void DisplayContentInformation(const UIO_EncyclopediaListItem& item);

    // what can be looked at (Models.cpp)
    struct View {
        GE_BaseUnit* unit = nullptr;
        std::string description;
        bool discovered = false;
        bool displayStats = true;
    };
    void DisplayHeroClass(std::string_view name);
    void DisplayTower(std::string_view name, int level);
    void DisplayEnemy(std::string_view name);
    void Create3DView(const View& view);
    void showModel(GE_BaseUnit& unit, float bottom);
    void createStats(const View& view);
    void createHealth(const View& view);
    void createLevelButton(std::string_view tower, int level, bool isNext);
    void createParentTower(const TowerKind& kind);
    void rememberTurn();

    Ref<UI_Screen_BaseBruntkeepMenuScreen> screen;
    Ref<UIO_SlicedPanel> _listFrame, _entryFrame;
    Ref<RVBaseObject> _entryContent, _btnBack;
    Ref<UIO_VerticalItemList> _itemList;

    std::string _currentItemPath;  // of the menu where the player is
    ContentList _currentContentList = ContentList::INVALID;
    std::string chosenID;  // of the row whose entry is shown; empty for none

    Ref<GE_BaseUnit> _inspectedUnit;
    static constexpr float startRotation = -35.0f;  // degrees
    float lastRotation = startRotation;             // the next model stands as the last one was left
};

constexpr auto enumNames(Encyclopedia::ContentList) {
    return std::to_array<std::string_view>(
        {"Heroes", "Weapons", "Armour", "Towers", "SteamcrustEnemies", "HorrorEnemies", "RobotEnemies"});
}
