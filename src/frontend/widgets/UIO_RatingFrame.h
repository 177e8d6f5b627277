// Three stars on a bar, as many lit as a mission was worth. They grow one after the other; without transitions they are
// there at once.
#pragma once

#include <array>
#include <functional>

#include "framework/screens/RVSpriteString.h"
#include "gamedata/kinds/GE_LevelInfo.h"

class UIO_RatingFrame : public RVBaseObject {
public:
    struct Rating {
        int stars = 0;
        Color color;                              // of the bar, and of what is written on it
        bool playSfx = false;                     // for each lit star that lands
        std::function<void()> whenFinished = {};  // the last star has landed
    };
    void InitRatingFrame(float width, const Rating& rating);
    void SetRatingWaveRequirements(const GE_EndlessLevelInfo& level);  // the wave that each star takes, below it

    void onStep() override;

private:
    void land(size_t star);

    Rating _rating;
    Ref<RVBaseObject> _ratingFrame;
    std::array<Ref<RVBaseObject>, 3> _ratingStars;
    float _timer = 0.0f;  // seconds since it is there
    float starSize = 1.0f;
    size_t landed = 0;    // stars
};
