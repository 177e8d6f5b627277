/*
 * Shows a rating as a stretched bar with stars that grow in one by one. InitRatingFrame comes
 * first and keeps the rating, because the sound and the callback are needed only when stars land.
 * SetRatingWaveRequirements, if used, belongs between it and the first step, since a star that has
 * landed is not resized again. From then on onStep grows the stars and hands each finished one to
 * land, which moves the count on.
 */
#include "frontend/widgets/UIO_RatingFrame.h"

#include <algorithm>
#include <fmt/format.h>

#include "driver/GE_Main.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/sounds/RVSoundManager.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/RVTime.h"
#include "framework/widgets/PanelParts.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

void UIO_RatingFrame::InitRatingFrame(float width, const Rating& rating) {
    _rating = rating;
    _ratingFrame = uiScreen()->createSpriteNamed("gBriefingRating");
    _ratingFrame->object().setParent(&object());
    _ratingFrame->LPZ();
    setW(width);
    setH(_ratingFrame->h());
    // Only the width is stretched. The stars hang on this object and not on the bar, so they keep
    // their shape.
    _ratingFrame->object().setLocalScale({width / _ratingFrame->w(), 1.0f, 1.0f});
    RVMeshUtil::setMeshColorOnGameObject(_ratingFrame->object(), rating.color);

    const std::string_view sprite = GE_Main::instance()->endlessMode ? "gEndlessStarLarge" : "gRatingStarLarge";
    for (size_t index = 0; index < _ratingStars.size(); ++index) {
        Ref<RVBaseObject>& star = _ratingStars[index];
        star = uiScreen()->createSpriteNamed(sprite);
        // Frame 1 is the lit star and 0 the dark one; a rating of 2 lights the first two.
        star->setCurrentFrame(static_cast<int>(index) < rating.stars ? 1 : 0);
        star->object().setParent(&object());
        const float share =
            (2.0f * static_cast<float>(index) + 1.0f) / (2.0f * static_cast<float>(_ratingStars.size()));
        star->object().setLocalPosition({width * (share - 0.5f), 0.0f, -5.0f});
        // Left at full scale, a star counts as there in the first step, which is how the growing
        // is skipped.
        if (UI_Transition_Item::triggerTransitions) star->object().setLocalScale(0.0f);
    }
}

void UIO_RatingFrame::SetRatingWaveRequirements(const GE_EndlessLevelInfo& level) {
    starSize = 0.8f;  // leaves room for the text
    for (size_t index = 0; index < _ratingStars.size(); ++index) {
        RVSpriteString& text =
            addText(*this, fmt::format("Wave: {}", level.wavesForStars[index]), {_ratingStars[index]->lx(), 0.0f},
                    {.font = Palette::font_body, .color = _rating.color, .alignment = stringAlignment::center});
        text.setLy(text.h() * 0.5f + uiScreen()->innerPaddingVertical() + 2.0f - h2());
        _ratingStars[index]->setLy(11.0f);
    }
}

void UIO_RatingFrame::onStep() {
    if (landed == _ratingStars.size()) return;
    constexpr float startDelay = 0.5f, betweenStars = 0.15f, duration = 0.1f;  // seconds
    _timer += RVTime::deltaTime;
    for (size_t index = landed; index < _ratingStars.size(); ++index) {
        SceneObject& star = _ratingStars[index]->object();
        // Below 0 the star's turn has not come, from 1 on it is done. The second star starts at
        // 0.5 + 0.15 = 0.65 seconds, so at 0.7 it is half grown. A later star is never ahead of an
        // earlier one, so they land in order, several in one step if that step is long.
        const float grown = (_timer - startDelay - static_cast<float>(index) * betweenStars) / duration;
        const bool isThere = star.localScale().x >= starSize || grown >= 1.0f;
        if (isThere)
            land(index);
        else
            star.setLocalScale(std::max(grown, 0.0f) * starSize);
    }
}

void UIO_RatingFrame::land(size_t star) {
    _ratingStars[star]->object().setLocalScale(starSize);
    landed = star + 1;
    if (_rating.playSfx && static_cast<int>(star) < _rating.stars)
        RVSoundManager::instance()->playSoundObj(BruntkeepAssets::sfx().sfx_rankStars);
    // Once all have landed onStep returns at its top, so this is called a single time.
    if (landed == _ratingStars.size() && _rating.whenFinished) _rating.whenFinished();
}
