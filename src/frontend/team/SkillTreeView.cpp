// A hero's skills: the tree of his class on the left, the chosen one on the right, and what he can do about it.
#include <algorithm>
#include <cmath>
#include <fmt/format.h>

#include "engine/tweens/Tween.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/sprites/RVAtlasLoader.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/Figures.h"
#include "framework/tools/RVTools.h"
#include "framework/widgets/PanelParts.h"
#include "frontend/team/UI_Screen_ManageTeam.h"
#include "frontend/widgets/UIO_SkillTreeNode.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/kinds/EnumNames.h"
#include "gamedata/player/AchievementManager.h"
#include "platform/StoreServices.h"

namespace {

const Color& colorOf(GE_HeroSkill& skill) {
    return skill.getIsActive() ? Palette::gcol_ref_activeSkillColor : Palette::gcol_ref_passiveSkillColor;
}

bool isAtItsBest(const GE_HeroSkill& skill) { return skill.skillRank >= skill.getMaxRank(); }

std::string iconOf(const GE_HeroSkill& skill) {
    const std::string icon = skill.getSkillIcon();
    if (RVAtlasLoader::checkSpriteExists(icon)) return icon;
    logWarning("the skill {} has no icon: {}", skill.skillName, icon);
    return "gSkillIconNotFound";
}

}  // namespace

void UI_Screen_ManageTeam::buildSkillTree(std::string_view selectedSkill) {
    const std::string selected(selectedSkill);  // it may belong to the view that goes now
    beginView(ENUM_CurrentScreen::skills,
              {.title = RVTools::ToUpper(_inspectedHeroData->heroName()), .showsSkillPoints = true}, -50.0f);
    setSkillPoints(_inspectedHeroData->getNumUnspentSkillPoints());
    backFunction = isInput("skillNotification") ? ENUM_BackFunction::toLevelSelect : ENUM_BackFunction::backToHeroView;

    const auto addFrame = [&](std::string_view title, float width, float side) {
        UIO_SlicedPanel& frame = *createCustomObject<UIO_SlicedPanel>("frame");
        frame.initObject("gFrameWithTitle", title, width, GetFullPanelHeight(), Palette::gcol_btnBlue);
        frame.object().setParent(&_view->object());
        frame.setX(side * (rightBorder() - _paddingSide - frame.w2()));
        frame.setY(_btnBack->borderBottom() - _paddingVertical - frame.h2());
        UI_Transition_Item::TemplatePanelContent(eDir::lt, {&frame.objTitle()->object()});
        return &frame;
    };
    _skillsFrame = addFrame("SKILLS", 2.0f * GetPanelThirdWidth(), -1.0f);
    _infoFrame = addFrame("INFORMATION", GetPanelThirdWidth(), 1.0f);
    _skillInfo = addText(*_infoFrame, "[SELECT A SKILL]", {},
                         {.font = Palette::font_body, .alignment = stringAlignment::center});
    createTree();
    createResetButton();

    const auto node =
        std::ranges::find_if(_skillNodes, [&](const auto& made) { return made->skill->skillName == selected; });
    if (node != _skillNodes.end()) selectSkill(**node);
    UI_Transition_Item::TemplatePanel({&_skillsFrame->object(), &_infoFrame->object()});
    UI_Transition_Item::Trigger(object(), eTriggerType::intro);
}

void UI_Screen_ManageTeam::createTree() {
    _skillNodes.clear();
    _untrainedSkills.clear();
    const SkillTree* tree = Skills::getSkillTree(_inspectedHeroData->heroClass);
    if (!tree) return;
    for (int column = 0; column < static_cast<int>(tree->size()); ++column) {
        bool isOpen = true;
        for (int row = 0; const std::string_view skillName : (*tree)[static_cast<size_t>(column)]) {
            const bool isTrained = _inspectedHeroData->findSkill(skillName);
            createNode(skillName, column, row++, isOpen || isTrained);
            isOpen = isTrained;
        }
    }
}

void UI_Screen_ManageTeam::createNode(std::string_view skillName, int column, int row, bool isOpen) {
    GE_HeroSkill* skill = _inspectedHeroData->findSkill(skillName);
    if (!skill) {
        auto untrained = Skills::isActiveAbility(skillName) ? Skills::getActiveAbilityByName(skillName, true)
                                                            : Skills::getPassiveSkillByName(skillName, true);
        if (!untrained) return;
        skill = _untrainedSkills.emplace_back(std::move(untrained)).get();
    }
    UIO_SkillTreeNode& node = drawNode(*skill, !isOpen, *_skillsFrame);
    node.column = column + 1;
    node.row = row + 1;
    constexpr float titleBar = 60.0f, lowerEdge = 30.0f;
    const Vec2 cell = Vec2(_skillsFrame->w(), _skillsFrame->h() - titleBar - lowerEdge) * 0.25f;
    node.object().setLocalPosition({cell.x * (static_cast<float>(column) - 1.5f),
                                    cell.y * (static_cast<float>(row) - 1.5f) - (titleBar - lowerEdge) * 0.75f, -5.0f});
    if (isOpen) {
        RVSpriteString& name = addText(node, skill->getDisplayName(), {},
                                       {.color = colorOf(*skill), .alignment = stringAlignment::center});
        name.object().setLocalScale(std::min(0.75f, (cell.x - 20.0f) / name.w()));
        name.setLy(-node.h2() - 5.0f - name.h() * 0.5f);
    }
    onClick(node, [this, chosen = Ref(node)] { selectSkill(*chosen); },
            {.sound = BruntkeepAssets::sfx().sfx_uiSubtleClick, .reach = 1.25f, .growth = 1.07f});  // with its name
    const float delay = 0.02f * static_cast<float>(column + 4 * row);  // one after the other
    node.object().add<UI_Transition_Item>().SetFadeMove(delay, {0.0f, 16.0f}, 0.8f, 0.1f);
    _skillNodes.emplace_back(node);
}

UIO_SkillTreeNode& UI_Screen_ManageTeam::drawNode(GE_HeroSkill& skill, bool isLocked, RVBaseObject& parent) {
    auto& node = *createCustomObject<UIO_SkillTreeNode>("skillNode_" + skill.skillName);
    node.object().setParent(&parent.object());
    node.skill = skill;
    node.isLocked = isLocked;
    const auto addSprite = [&](std::string_view sprite, Vec2 place, float z = -1.0f) {
        RVBaseObject* made = createSpriteNamed(sprite);
        made->object().setParent(&node.object());
        made->object().setLocalPosition(Vec3(place, z));
        return made;
    };
    const std::string_view frame = isLocked ? "gSkillTreeItemNoLine" : "gSkillTreeItem";
    node.nodeFrame = addSprite(!isLocked && skill.skillRank > 0 ? "gSkillTreeItemAA" : frame, {});
    node.nodeFrameSelected = addSprite(frame, {}, 0.0f);
    node.nodeFrameSelected->object().setLocalScale(1.075f);

    Color color = colorOf(skill);
    if (isLocked) {
        addSprite("gIconLevelLock", {});
        color = color * Palette::gcol_transparency75.a;
        color.a = 1.0f;  // as it is once it has moved in
    } else {
        addSprite(iconOf(skill), {0.0f, 16.0f})->object().setLocalScale(0.85f);
        addText(node, fmt::format("{}/{}", skill.skillRank, skill.getMaxRank()),
                {10.0f - node.w2(), 15.0f - node.h2()});
    }
    RVMeshUtil::setRecursiveMeshColorOnAllObjectsIn(node.object(), color);
    node.nodeFrameSelected->object().setActive(false);
    if (isLocked || isAtItsBest(skill)) return node;

    RVBaseObject& cost = *createSkillCircle(skill.getSkillCost(), 0.5f);
    cost.object().setParent(&node.object());
    cost.object().setLocalPosition({node.w2() - 5.0f - cost.w2(), 5.0f + cost.h2() - node.h2(), -5.0f});
    return node;
}

// information

void UI_Screen_ManageTeam::selectSkill(UIO_SkillTreeNode& chosen) {
    GE_HeroSkill& skill = *chosen.skill;
    const Color& color = colorOf(skill);
    for (const Ref<UIO_SkillTreeNode>& node : _skillNodes)
        node->nodeFrameSelected->object().setActive(&chosen == node.get());
    _infoFrame->setColor(color);
    RVSpriteString& title = *_infoFrame->objTitle();
    title.setString(skill.getDisplayName(), Palette::font_subHeading, color);
    UI_Transition_Item::Destroy(title.object());
    title.object().setLocalScale(1.0f);
    _infoFrame->centerTextHorizontally();
    // It may still be moving in, to where another title stood.
    tweenPosition(title.object(), title.object().localPosition(), {.duration = 0.0f});
    tweenScale(title.object(), Vec3(1.0f), {.duration = 0.0f});

    if (_skillInfo) _skillInfo->destruct();
    _skillInfo = createCustomObject<RVBaseObject>("skillInfo");
    _skillInfo->object().setParent(&_infoFrame->object());
    _skillInfo->LPZ();
    UIO_SkillTreeNode& copy = drawNode(skill, chosen.isLocked, *_skillInfo);
    copy.nodeFrameSelected->object().setActive(true);
    copy.object().setLocalPosition({0.0f, _infoFrame->h2() - 80.0f - copy.h2(), -5.0f});

    const RVBaseObject& button = createTrainButton(skill, chosen.isLocked);
    describeSkill(skill, chosen.isLocked, copy.lBorderBottom() - 20.0f, button.lBorderTop() + 5.0f);
    Analytics::LogEvent("UI - View Skill", {{"skill", skill.skillName}, {"rank", std::to_string(skill.skillRank)}});
}

void UI_Screen_ManageTeam::describeSkill(GE_HeroSkill& skill, bool isLocked, float top, float bottom) {
    constexpr float margin = 10.0f, paragraphGap = 14.0f;
    const Color& color = colorOf(skill);
    auto& page = *createCustomObject<RVBaseObject>("skillDescription");
    page.object().setParent(&_skillInfo->object());
    page.object().setLocalPosition({margin - _infoFrame->w2(), top, 0.0f});

    float height = 0.0f;
    const auto write = [&](std::string_view text, std::string_view font, const Color& textColor, float gap = 6.0f) {
        RVSpriteString& written =
            addText(page, text, {}, {.font = font, .color = textColor, .lineWidth = _infoFrame->w() - 2.0f * margin});
        written.setLy(-height - written.lBorderTop());
        height = gap - written.lBorderBottom();
    };
    const auto writeStats = [&](std::string_view heading, const std::vector<std::string>& stats) {
        if (stats.empty()) return;
        write(heading, Palette::font_subHeading, color);
        for (const std::string& stat : stats) write(RVTools::ToCapitalCase(stat), Palette::font_body, color);
        height += 8.0f;
    };
    write(skill.getIsActive() ? "ACTIVE ABILITY" : "PASSIVE SKILL", Palette::font_subHeading, color, paragraphGap);
    if (isLocked) return write("[LOCKED]", Palette::font_subHeading, color);
    const bool canGrow = !isAtItsBest(skill);
    write(RVTools::ToSentenceCase(skill.getSkillDescription()), Palette::font_subHeading, color, paragraphGap);
    if (canGrow) write(fmt::format("COST: {}", skill.getSkillCost()), Palette::font_subHeading, Palette::white);
    height += 8.0f;
    std::vector<std::string> current = skill.getStatsListCurrent();
    if (skill.skillRank == 0 && !current.empty()) current = {"[UNTRAINED]"};
    writeStats("CURRENT LEVEL:", current);
    if (canGrow) writeStats("NEXT LEVEL:", skill.getStatsListNext());
    page.object().setLocalScale(std::min(1.0f, (top - bottom) / height));  // long ones on narrow screens
}

RVBaseObject& UI_Screen_ManageTeam::createTrainButton(const GE_HeroSkill& skill, bool isLocked) {
    const bool canPay = _inspectedHeroData->getNumUnspentSkillPoints() >= skill.getSkillCost();
    const bool canTrain = canPay && !isLocked && !isAtItsBest(skill);
    const std::string_view label = canTrain             ? "TRAIN"
                                   : isLocked           ? "SKILL LOCKED"
                                   : isAtItsBest(skill) ? "MAX RANK"
                                                        : "NOT ENOUGH POINTS";
    RVBaseObject& button = *createFittedLabeledRectangularBtn(
        label, *_infoFrame,
        {.color = canTrain ? Palette::white : Palette::gcol_btnTextLabelDarkBlue,
         .labelColor = canTrain ? Palette::gcol_btnTextLabelDarkBlue : Palette::gcol_btnBlue,
         .sprite = canTrain ? "gRectangularBtnA" : "gRectangularBtnB",
         .height = 1.4f,
         .inset = 20.0f});
    button.object().setParent(&_skillInfo->object());
    button.object().setLocalPosition({0.0f, button.h2() + 10.0f - _infoFrame->h2(), -10.0f});
    if (canTrain)
        onClick(button, [this, skillName = skill.skillName] { trainSkill(skillName); },
                {.sound = BruntkeepAssets::sfx().sfx_uiSkillUp, .reach = 1.1f, .isCostly = true});
    return button;
}

// The player looks at one skill, not at a new view, so the new tree is there at once.
void UI_Screen_ManageTeam::rebuildSkillTree(std::string_view selectedSkill) {
    UI_Transition_Item::triggerTransitions = false;
    buildSkillTree(selectedSkill);
    UI_Transition_Item::triggerTransitions = true;
}

void UI_Screen_ManageTeam::trainSkill(const std::string& skillName) {
    _inspectedHeroData->addSkillBySkillName(skillName, 0);
    AchievementManager::AchievementOneOnEachSkill(*_inspectedHeroData);
    GE_GameData::dataSave_heroTeam();
    rebuildSkillTree(skillName);
}

void UI_Screen_ManageTeam::trainAllSkills() {
    if (_skillNodes.empty() || !_inspectedHeroData) return;
    for (const auto& column : *Skills::getSkillTree(_inspectedHeroData->heroClass))
        for (const std::string_view skillName : column) _inspectedHeroData->addSkillBySkillName(skillName, 0);
    buildSkillTree();
}

// starting over

void UI_Screen_ManageTeam::createResetButton() {
    const int cost = _inspectedHeroData->getSkillResetCost();
    if (cost == 0) return;

    const bool canPay = GE_GameData::canPay({.gems = cost});
    RVBaseObject& button = *createLabeledRectangularBtn("RESET SKILLS");
    button.object().setParent(&_skillsFrame->object());
    button.object().setLocalPosition({_skillsFrame->w2() - button.w2(), _skillsFrame->h2() - button.h2(), -5.0f});
    const RVSpriteString& price =
        addText(*_skillsFrame, moneyText(cost), {button.lBorderLeft() - _paddingSide, button.ly()},
                {.font = Palette::font_heading,
                 .color = canPay ? Palette::white : Palette::gcol_uiRed,
                 .alignment = stringAlignment::right});
    RVBaseObject& gem = *createFadingSprite(*this, "gGemIcon");
    gem.object().setParent(&_skillsFrame->object());
    gem.object().setLocalPosition({price.lx() - price.w() - innerPaddingSide() - gem.w2(), button.ly(), -10.0f});

    const float width = 1.1f * button.w(), height = 2.0f * button.h();
    const auto ask = [this, canPay] {
        if (canPay) askForReset();
    };
    onClick(button, ask,
            {.sound = BruntkeepAssets::sfx().sfx_uiPositive,
             .area = Rect{button.x() - width * 0.5f, button.y() - height * 0.5f, width, height},
             .growth = 1.07f});
    UI_Transition_Item::TemplateButton(button.object(), false, 0.6f);
}

void UI_Screen_ManageTeam::askForReset() {
    const std::string message =
        fmt::format("This will reset skill points for reassignment at the cost of {} Valor Medals. Are you sure?",
                    _inspectedHeroData->getSkillResetCost());
    createConfirmationPopup({.header = "RESET SKILL POINTS",
                             .message = message,
                             .yesText = "RESET",
                             .yes = [this] { resetSkills(); },
                             .noText = "CANCEL",
                             .focusNo = true});
}

void UI_Screen_ManageTeam::resetSkills() {
    const GE_HeroDataFile& hero = *_inspectedHeroData;
    if (!GE_GameData::buySkillReset(*_inspectedHeroData)) return;
    Analytics::LogEvent("UI - Skill Reset",
                        {{"class", nameOf(hero.heroClass)}, {"hero level", std::to_string(hero.getHeroLevel())}});
    rebuildSkillTree();
}
