/*
 * Builds one row of an ability list from a skill and its state. The state decides the colours, the
 * icon, the button's label and whether the button can be tapped. Icon and button hang on the
 * header and so show while the row is closed; the description goes into the part that opens. The
 * height of that part is measured from the finished text, so it is set last.
 */
#include "frontend/team/UIO_AbilityRow.h"

#include "framework/screens/RVUIScreenBase.h"
#include "framework/sprites/RVAtlasLoader.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/RVTools.h"
#include "framework/widgets/PanelParts.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

// select is handed on only for a learned ability that is not equipped yet; in the other two states
// it is dropped.
void UIO_AbilityRow::build(UIO_VerticalItemList& list, const GE_HeroSkill& ability, State state,
                           std::function<void()> select) {
    constexpr float closedHeight = 110.0f, titleBar = 30.0f, margin = 10.0f;
    // Heights run downwards from the middle of the title bar: 15 - 110 puts the closed row's lower
    // edge at -95.
    constexpr float closedEnd = titleBar * 0.5f - closedHeight;
    // Halfway between the title bar's lower edge at -15 and the closed end at -95, which is -55.
    constexpr float contentY = (closedEnd - titleBar * 0.5f) * 0.5f;
    const bool isEquipped = state == State::Equipped, isLearned = state != State::NotLearned;
    buildBox(ability.getDisplayName(), list.w(), isEquipped ? Palette::gcol_btnBlue : Palette::gcol_uiTeal);
    setColor(isEquipped ? Palette::gcol_btnOrange : Palette::gcol_uiTeal);

    // An ability not yet learned shows the lock whatever its own icon is; the check for a missing
    // sprite matters only for the others.
    const std::string own = ability.getSkillIcon();
    RVBaseObject& icon = *uiScreen()->createSpriteNamed(!isLearned                              ? "gIconLevelLock"
                                                        : RVAtlasLoader::checkSpriteExists(own) ? own
                                                                                                : "gSkillIconNotFound");
    icon.object().setParent(&header().object());
    // Positions are those of middles, so half the icon's width is added to keep its left edge 20
    // from the row's left side.
    icon.object().setLocalPosition({20.0f + icon.w2() - w() * 0.5f, contentY, -5.0f});
    RVMeshUtil::setMeshColorOnGameObject(icon.object(), isLearned ? Palette::white : Palette::gcol_uiTeal);

    const bool canSelect = state == State::Learned;
    RVBaseObject& button = *uiScreen()->createLabeledRectangularBtn(
        canSelect    ? "SELECT"
        : isEquipped ? "EQUIPPED"
                     : "LOCKED",
        {.color = canSelect ? Palette::gcol_btnBlue : Palette::gcol_btnTextLabelDarkBlue,
         .labelColor = canSelect ? Palette::gcol_btnTextLabelDarkBlue : Palette::gcol_btnBlue,
         .sprite = canSelect ? "gRectangularBtnA" : "gRectangularBtnB",
         .width = 0.9f,
         .height = 0.8f});
    button.object().setParent(&header().object());
    button.object().setLocalPosition({w() * 0.5f - button.w2() - margin, contentY, -25.0f});
    // Without this call the button is only a label, and no tap is registered for it.
    if (canSelect)
        list.scroll.addButton(button, std::move(select),
                              {.sound = BruntkeepAssets::sfx().sfx_uiPositive, .reach = 1.2f, .growth = 1.07f});

    float more = 0.0f;  // what he has not learned stays a secret
    if (isLearned) {
        const RVSpriteString& description = addText(
            expandedContent(), RVTools::ToSentenceCase(ability.getSkillDescription()),
            {margin - w() * 0.5f, closedEnd - margin}, {.color = Palette::white, .lineWidth = w() - 2.0f * margin});
        // A text that ends at -145 needs -95 + 145 + 10 = 60 more than the closed row, the last 10
        // being the gap beneath it.
        more = closedEnd - description.lBorderBottom() + margin;
    }
    setHeights(closedHeight, more);
}
