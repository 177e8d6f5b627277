// Players made of code. They see what a person sees, and give orders through the same operations as the screen.
#pragma once

#include <memory>
#include <string_view>

#include "engine/math/Math.h"
#include "engine/math/Random.h"

enum class PlayerKind {
    Idle,      // lets heroes and towers do what they do by themselves
    Beginner,  // builds what he can afford wherever there is room, and forgets abilities
    Careful,   // covers the roads, upgrades, repairs, retreats, and uses what he has
};

class Player {
public:
    static std::unique_ptr<Player> make(PlayerKind kind);
    virtual ~Player() = default;

    void think();  // twice a second
    static constexpr int framesBetweenThoughts = 30;

protected:
    virtual void build() {}
    virtual void lead() {}

private:
    static bool followLesson();  // true while the tutorial waits for him
};
