// All heroes at a glance, or nine who would like to join.
#include "framework/screens/UI_MenuSystem.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/widgets/PanelParts.h"
#include "frontend/team/UI_Screen_ManageTeam.h"
#include "frontend/widgets/UIO_HeroGridCell.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

void UI_Screen_ManageTeam::buildHeroSelectorGrid(ENUM_GridType gridType) {
    const bool isTeam = gridType == ENUM_GridType::teamSelect;
    if (backFunction != ENUM_BackFunction::toMissionView) backFunction = ENUM_BackFunction::toLevelSelect;
    beginView(ENUM_CurrentScreen::heroSelect, {.title = "MANAGE TEAM", .showsMoney = true}, -11.0f);

    constexpr float bannerHeight = 60.0f;
    UIO_SlicedPanel& banner = *createCustomObject<UIO_SlicedPanel>("Title Bar");
    banner.initObject("gFrameFilled", isTeam ? "CHOOSE FROM YOUR HEROES BELOW" : "", width() - 2.0f * _paddingSide,
                      bannerHeight, Palette::gcol_btnBlue);
    banner.centerTextVertically();
    banner.object().setParent(&_view->object());
    banner.setY(_btnBack->borderBottom() - _paddingVertical - banner.h2());
    UI_Transition_Item::TemplatePanel({&banner.object()});

    constexpr int side = 3;
    const float cellWidth = (banner.w() - innerPaddingSide()) / side;
    const float middle = (banner.borderBottom() + bottomBorder()) * 0.5f;
    for (int column = 0; column < side; ++column) {
        UI_Transition_Item::Elements cells;
        for (int row = 0; row < side; ++row) {
            const auto member = GE_GameData::getHeroTeam().find(side * row + column);
            const HeroRecord hero = !isTeam                                      ? GE_GameData::createRandomHero()
                                    : member == GE_GameData::getHeroTeam().end() ? nullptr
                                                                                 : member->second;
            UIO_HeroGridCell& cell = createCell(hero, cellWidth);
            cell.setX((cellWidth + innerPaddingSide() * 0.5f) * static_cast<float>(column - 1));
            cell.setY(middle - (cell.h() + innerPaddingVertical() * 0.5f) * static_cast<float>(row - 1));
            const bool isAlive = cell.heroData && !cell.heroData->IsDead();  // his card revives whoever can be read
            if (isAlive && isTeam) makeChoosable(cell);
            cells.push_back(&cell.object());
        }
        UI_Transition_Item::TemplatePanel(cells, 0.2f * static_cast<float>(column));
    }
    UI_Transition_Item::Trigger(object(), eTriggerType::intro);
}

UIO_HeroGridCell& UI_Screen_ManageTeam::createCell(const HeroRecord& hero, float cellWidth) {
    UIO_HeroGridCell& cell = *createCustomObject<UIO_HeroGridCell>("heroGridCell");
    cell.object().setParent(&_view->object());
    GE_BaseHero* model = hero ? createHeroModel(cell, hero) : nullptr;
    cell.initGridCell(model, cellWidth, true);
    if (model) {
        model->destruct();  // the card has read its figures
    } else {
        RVBaseObject& lock = *createSpriteNamed("gIconLevelLock");
        lock.object().setParent(&cell.object());
        lock.object().setLocalPosition({0.0f, 0.0f, -5.0f});
        RVMeshUtil::setMeshColorOnGameObject(lock.object(), Palette::gcol_btnBlue * 0.5f);
    }
    return cell;
}

void UI_Screen_ManageTeam::makeChoosable(UIO_HeroGridCell& cell) {
    const bool isTaken =
        isInput("selectingFromBriefingScreen") && GE_GameData::getTeamIndexAlreadyInUse(cell.heroData->teamIndex);
    if (isTaken) {
        const Color faded = Palette::white * Palette::gcol_transparency50.a;
        for (MeshRenderer* part : cell.object().getAllBelow<MeshRenderer>())
            RVMeshUtil::multiplyMeshColor(*part, faded);
        return;
    }
    const auto handle = [this, pressed = Ref(cell)](RVUIInteraction& interaction) {
        const interactionPhase phase = interaction.currentPhase;
        const bool isOver = phase == interactionPhase::up || phase == interactionPhase::upOutside;
        if (phase == interactionPhase::down) pressed->setColor(Palette::gcol_btnOrange);
        if (isOver || interaction.hoverPhase == HoverPhase::Exit) pressed->setColor(Palette::gcol_btnBlue);
        if (wasClicked(interaction, 1.0f)) choose(pressed->heroData);
    };
    setObjectInteraction(cell, handle, {.sound = BruntkeepAssets::sfx().sfx_uiPositive});
}

void UI_Screen_ManageTeam::choose(const HeroRecord& hero) {
    _inspectedHeroData = hero;
    if (!isInput("selectingFromBriefingScreen")) return buildHeroView();
    if (int* place = pendingPlace()) *place = hero->teamIndex;
    GE_GameData::dataSave_heroTeam();
    UI_MenuSystem::instance()->openUIScreen("missionView");
}

// Nobody can be hired into a full team.
void UI_Screen_ManageTeam::hireHero(const HeroRecord& recruit) {
    if (static_cast<int>(GE_GameData::getHeroTeam().size()) >= HeroTeam::largestTeam) return;
    if (int* place = pendingPlace()) *place = -1;  // for him, unless an earlier place is free as well
    GE_GameData::createDefaultWeaponForHero(*recruit);
    GE_GameData::createDefaultArmourForHero(*recruit);
    GE_GameData::addHeroToTeam(recruit);
    GE_GameData::dataSave_heroTeam();
    if (_customInput.ends_with("FromBriefingScreen")) return UI_MenuSystem::instance()->openUIScreen("missionView");
    buildHeroSelectorGrid(ENUM_GridType::teamSelect);
}
