/*
 * Plays back the experience a hero has already received: initGridCell() works out what he had
 * before and builds the cell, and onStep() then runs the bar. Each run waits, fills the bar over
 * the current span and, if the hero got further, raises the level, pauses and starts again with
 * the next span. A cell without a hero, or with a dead one, never gets a bar, and its steps do
 * nothing.
 */
#include "hud/widgets/UIO_HeroXpGainCell.h"

#include <algorithm>
#include <fmt/format.h>

#include "engine/time/Time.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/RVTime.h"
#include "framework/tools/RVTools.h"
#include "frontend/widgets/ClassPortraits.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

constexpr float portraitScale = 0.9f;  // three rows and two buttons in a panel of 500
constexpr Vec2 barSize(180.0f, 36.0f);
constexpr Color fillOrange{0.83f, 0.47f, 0.12f, 1.0f};  // that of buttons, but white can be read on it
constexpr float barDelay = 0.5f, barDuration = 1.0f;    // bar seconds
constexpr float betweenTicks = 0.125f;

// Heroes who reach a level in the same frame are praised with one voice.
void playLevelUpSound() {
    static int64_t lastFrame = -1;
    if (lastFrame == Time::frame()) return;
    lastFrame = Time::frame();
    RVSoundManager::instance()->playSoundObj(BruntkeepAssets::sfx().sfx_levelUp);
}

}  // namespace

void UIO_HeroXpGainCell::initGridCell(const HeroRecord& record, const Color& color, float width, int gained) {
    hero = record;
    textColor = color;
    if (!hero) return;
    // The record already includes the gain: 450 now with 200 gained means that the bar starts from
    // 250.
    xpBefore = hero->xp - gained;
    xpAfter = hero->xp;
    level = GE_HeroDataFile::getLevelFromXp(xpBefore);
    createFrame(width);
    // The level is that of the old experience, here and for the skill points below; both are
    // brought up to date with each level-up.
    writeClass();
    skillPoints = uiScreen()->setNotificationOnObject<UIO_NotificationCircle>(
        *portrait, hero->getNumUnspentSkillPointsByLevel(level), false, true);
    if (hero->IsDead()) {
        RVMeshUtil::setMeshColorOnGameObject(portrait->object(), Palette::gcol_healthRed);
        writeLabel("KIA", Palette::gcol_healthRed);
        // Leaving before createBar() keeps fill null, which is what stops onStep(). The label can
        // be written all the same, because it hangs on the frame and not on the bar.
        return;
    }
    createBar();
    span = spanOf(level);
    showShare(span.from);
    writeLabel("XP", Palette::white);
}

void UIO_HeroXpGainCell::createFrame(float width) {
    // The portrait comes first because the frame takes its height from it, and is hung into the
    // frame afterwards.
    portrait = uiScreen()->createSpriteNamed(cellPortraitOf(hero->heroClass));
    portrait->object().setLocalScale(portraitScale);

    frame = uiScreen()->createCustomObject<UIO_SlicedPanel>("XpGainPanel");
    frame->initObject("gFrameWithThinTitle", RVTools::ToUpper(hero->heroName()), width, portrait->h() + 4.0f, textColor,
                      portrait->w());
    frame->object().setParent(&object());
    frame->LPZ();
    setW(frame->w());
    setH(frame->h());
    portrait->object().setParent(&frame->object());
    portrait->object().setLocalPosition({portrait->w2() + 2.0f - frame->w2(), 0.0f, -5.0f});
}

void UIO_HeroXpGainCell::writeClass() {
    if (!classText) {
        classText = uiScreen()->createCustomObject<RVSpriteString>("heroClass");
        classText->vertAlignment = stringVerticalAlignment::center;
        classText->object().setParent(&object());
        classText->object().setLocalPosition({portrait->lBorderRight() + 15.0f, -14.0f, -5.0f});
    }
    classText->setString(fmt::format("{}\nLVL {}", classNameInCapitals(hero->heroClass), level), Palette::font_body,
                         textColor);
}

void UIO_HeroXpGainCell::createBar() {
    const auto add = [&](std::string_view sprite, Vec2 size, const Color& color, float depth) {
        auto* part = uiScreen()->createCustomObject<UIO_SlicedPanel>("xpBar");
        part->initObject(sprite, "", size.x, size.y, color);
        part->object().setParent(&frame->object());
        part->object().setLocalPosition({frame->w2() - 10.0f - barSize.x * 0.5f, -14.0f, depth});
        return part;
    };
    const bool isBlue = textColor == Palette::gcol_btnBlue;
    bar = add("gFrameFilled", barSize, isBlue ? Palette::gcol_deepBlue : Palette::gcol_deepRed, -5.0f);
    // Four less each way leaves a rim of 2 around the fill.
    fill = add("gWhiteSquare", barSize - 4.0f, fillOrange, -6.0f);
}

void UIO_HeroXpGainCell::writeLabel(std::string_view text, const Color& color) {
    if (!label) {
        label = uiScreen()->createCustomObject<RVSpriteString>("levelUp");
        label->alignment = stringAlignment::center;
        label->object().setParent(&frame->object());
        label->object().setLocalPosition({frame->w2() - 10.0f - barSize.x * 0.5f, -14.0f, -10.0f});
    }
    label->setString(text, Palette::font_heading, color);
}

// The part of a level that he had, and the part that he will have.
UIO_HeroXpGainCell::Span UIO_HeroXpGainCell::spanOf(int ofLevel) const {
    // If level 2 runs from 100 to 300 and level 3 to 600, a hero who goes from 150 to 400 gets the
    // span 0.25 to 1 for level 2, then 0 to 0.33 for level 3. The clamp cuts off what belongs to
    // other levels.
    const int start = std::max(GE_HeroDataFile::getXpFromLevel(ofLevel - 1), 0);
    const int end = GE_HeroDataFile::getXpFromLevel(ofLevel);
    // A full bar that does not move, and as both ends are equal, tick() stays silent.
    if (end <= start) return {1.0f, 1.0f};  // no level follows
    const auto share = [&](int xp) {
        return std::clamp(static_cast<float>(xp - start) / static_cast<float>(end - start), 0.0f, 1.0f);
    };
    return {share(xpBefore), share(xpAfter)};
}

void UIO_HeroXpGainCell::showShare(float share) {
    fill->object().setLocalScale({std::max(share, 0.001f), 1.0f, 1.0f});
    // The fill shrinks around its middle, so it is moved to keep its left edge in place. At a
    // share of 0.25 it is 44 of 176 wide and goes 66 to the left, which puts its edge at 66 + 22 =
    // 88 from the middle, as when it is full.
    fill->setLx(bar->lx() - (barSize.x - 4.0f) * 0.5f * (1.0f - share));
}

void UIO_HeroXpGainCell::onStep() {
    RVBaseObject::onStep();
    if (!fill) return;
    // While the pause after a level-up lasts, the bar stands still.
    if (secondsToNextLevel > 0.0f) {
        secondsToNextLevel -= RVTime::deltaTime;
        if (secondsToNextLevel <= 0.0f) beginNextLevel();
        return;
    }
    // The run is over, and only beginNextLevel() sets the clock back.
    if (barSeconds >= barDelay + barDuration) return;
    // The speed shortens the delay as well as the run: both take 1.5 seconds at first, 1 second at
    // speed 1.5 and 0.75 at speed 2.
    const float step = RVTime::deltaTime * barSpeed;
    barSeconds += step;
    if (barSeconds <= barDelay) return;
    tick(step);
    // The cap makes the last step end exactly on the span's end, however long the frame was.
    const float done = std::min((barSeconds - barDelay) / barDuration, 1.0f);
    showShare(span.from + (span.to - span.from) * done);
    const int nextLevel = level + 1;
    // The level goes up by one for each full bar. A hero who gets from level 2 to level 4 comes
    // through here twice, and the third run ends inside level 4.
    if (done >= 1.0f && GE_HeroDataFile::getLevelFromXp(xpAfter) >= nextLevel) levelUp();
}

void UIO_HeroXpGainCell::tick(float step) {
    secondsToTick -= step;
    if (secondsToTick > 0.0f || span.from == span.to) return;
    // Adding, not setting, carries the overshoot of a frame into the next wait, so the rhythm
    // holds. The wait counts bar seconds, so the sounds come closer together as the bar gets
    // faster.
    secondsToTick += betweenTicks;
    RVSoundManager::instance()->playSoundObj(BruntkeepAssets::sfx().sfx_gainXp);
}

void UIO_HeroXpGainCell::levelUp() {
    playLevelUpSound();
    ++level;
    writeClass();
    writeLabel("LEVEL UP", Palette::white);
    UI_Transition_Item::TemplateTextSlide(label->object());
    UI_Transition_Item::Trigger(label->object(), eTriggerType::intro);
    if (skillPoints) skillPoints->SetValue(hero->getNumUnspentSkillPointsByLevel(level));
    secondsToNextLevel = 0.5f;
}

void UIO_HeroXpGainCell::beginNextLevel() {
    secondsToNextLevel = 0.0f;
    barSpeed += 0.5f;
    barSeconds = 0.0f;
    // levelUp() has already raised the level. The bar is not redrawn here, so it stays full until
    // the new delay has passed.
    span = spanOf(level);
}
