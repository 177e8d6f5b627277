// Where the player looks after his heroes: who they are, what they carry, and what they can do.
//
// It shows one of three views: all heroes, one of them, or his skill tree. Over the hero lies a list while the player
// chooses something else for him. Each view has a source file of its own. Whoever opens the screen says by its custom
// input what the player came for (TeamErrand says for whom); without one he sees all heroes.
#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"
#include "frontend/team/UIO_GearRow.h"
#include "frontend/widgets/HeroModel.h"
#include "gamedata/player/GE_HeroGear.h"

class GE_HeroSkill;
class UIO_HeroGridCell;
class UIO_SkillTreeNode;

class UI_Screen_ManageTeam : public UI_Screen_BaseBruntkeepMenuScreen {
public:
    enum class ENUM_CurrentScreen { heroSelect, inspectHero, skills };
    enum class ENUM_BackFunction { backToHeroSelector, backToHeroView, toMissionView, toLevelSelect };
    enum class ENUM_GridType { teamSelect, heroRecruit };
    enum class ENUM_ItemListType { armourInventory, armourShop, weaponInventory, weaponShop, ability, locked };

    static UI_Screen_ManageTeam* instance() { return _instance.get(); }

    void init(RVCoreSystem* parentSystem) override;
    void openScreen() override;
    void closeScreen() override;
    void createScreenArrangement() override;
    void goBackHandler() override;

    // views; each takes the place of the one on show
    void buildHeroSelectorGrid(ENUM_GridType gridType);
    void buildHeroView();
    void buildSkillTree(std::string_view selectedSkill = {});

    void hireHero(const HeroRecord& recruit);  // with his first weapon and suit

    // for the console: they concern the hero on show
    void giveXP(int amount, bool rebuildHeroView);
    void resetHero();
    void trainAllSkills();  // by a rank each, without points; nothing is saved

private:
    struct Header {
        std::string_view title;
        bool showsMoney = false, showsSkillPoints = false;
    };
    void beginView(ENUM_CurrentScreen view, const Header& header, float depth);
    bool isInput(std::string_view input) const { return _customInput == input; }
    HeroRecord heroAskedFor() const;
    static int* pendingPlace();  // in the squad, that the briefing wants changed; none without one

    // all heroes, or recruits (HeroGrid.cpp)
    UIO_HeroGridCell& createCell(const HeroRecord& hero, float cellWidth);
    void makeChoosable(UIO_HeroGridCell& cell);
    void choose(const HeroRecord& hero);

    // one hero (HeroView.cpp)
    void inspectNeighbour(HeroRecord (*neighbourOf)(const HeroRecord&));
    void presentModel(UIO_SlicedPanel& frame, float bottom);
    void speak();
    void createVitals(UIO_SlicedPanel& frame);
    void createSkillsButton(UIO_SlicedPanel& frame);
    float createStats(UIO_SlicedPanel& frame);
    void createNeighbourButtons(UIO_SlicedPanel& frame, float bottom);
    void createLoadout(const UIO_SlicedPanel& heroFrame);
    struct LoadoutRow;
    RVBaseObject& createLoadoutRow(const LoadoutRow& row, float top, float height);

    // what he could have instead (GearList.cpp)
    void openItemList(ENUM_ItemListType type, int abilitySlot = 0);
    void buildItemList(ENUM_ItemListType type, int abilitySlot);
    void closeItemList();
    void addAbilities(int slot);
    void addWeapons();
    void addArmours();
    void addRow(UIO_ListItem& row);
    void showFirst(UIO_ListItem& row);
    void swapSkill(std::string_view skillName, int slot);
    template <class Gear>
    void take(const Gear& piece, const UIO_GearRow::Offer& offer);
    void previewWeapon(const Template& prefab, UIO_ListItem& row);
    void stopPreview();

    // his skills (SkillTreeView.cpp)
    void createTree();
    void createNode(std::string_view skillName, int column, int row, bool isOpen);
    UIO_SkillTreeNode& drawNode(GE_HeroSkill& skill, bool isLocked, RVBaseObject& parent);
    void selectSkill(UIO_SkillTreeNode& node);
    void describeSkill(GE_HeroSkill& skill, bool isLocked, float top, float bottom);  // between these heights
    RVBaseObject& createTrainButton(const GE_HeroSkill& skill, bool isLocked);
    void rebuildSkillTree(std::string_view selectedSkill = {});
    void trainSkill(const std::string& skillName);
    void createResetButton();
    void askForReset();
    void resetSkills();

    inline static Ref<UI_Screen_ManageTeam> _instance;

    std::string _customInput;  // with which it was opened
    ENUM_CurrentScreen currentScreen = ENUM_CurrentScreen::heroSelect;
    ENUM_BackFunction backFunction = ENUM_BackFunction::toLevelSelect;
    Ref<RVBaseObject> _view;        // holds the view on show
    HeroRecord _inspectedHeroData;  // of the hero on show

    Ref<GE_BaseHero> _inspectedHero;  // his model
    RVSoundObj* _inspectedVoice = nullptr;
    Ref<UIO_SlicedPanel> _loadoutFrame;
    Ref<RVBaseObject> _listView;  // in its place
    Ref<UIO_VerticalItemList> _itemList;
    Ref<UIO_ListItem> _previewedRow;  // whose weapon he holds in place of his own
    Ref<GE_BaseWeapon> _ownWeapon;

    Ref<UIO_SlicedPanel> _skillsFrame, _infoFrame;
    Ref<RVBaseObject> _skillInfo;  // what stands in the second one
    std::vector<Ref<UIO_SkillTreeNode>> _skillNodes;
    std::vector<std::unique_ptr<GE_HeroSkill>> _untrainedSkills;  // that the tree shows
};
