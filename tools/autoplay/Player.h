// Players made of code. They see what a person sees, and give orders through the same operations as the screen.
#pragma once

#include <array>
#include <memory>
#include <string_view>

#include "engine/math/Math.h"
#include "engine/math/Random.h"

enum class PlayerKind {
    Idle,      // lets heroes and towers do what they do by themselves
    Beginner,  // builds what takes his fancy wherever there is room, and uses abilities when the HQ is in danger
    Learner,   // a beginner half of the time, and careful the other half
    Careful,   // covers the roads, upgrades, repairs, retreats, and uses what he has
};

constexpr std::array<std::string_view, 4> playerNames = {"idle", "beginner", "learner", "careful"};

// Parts of the game that a player leaves out, to find out what they are worth.
struct Omissions {
    bool towers = false;
    bool upgrades = false;  // nor turns a tower into something better
    bool variety = false;   // builds gatlings, and nothing else
    bool orders = false;    // his heroes stand where they landed
    bool abilities = false;
    bool skills = false;
    bool gear = false;
};
struct GamePart {
    std::string_view name;
    bool Omissions::*isLeftOut;
};
constexpr auto gameParts = std::to_array<GamePart>({{"towers", &Omissions::towers},
                                                    {"upgrades", &Omissions::upgrades},
                                                    {"variety", &Omissions::variety},
                                                    {"orders", &Omissions::orders},
                                                    {"abilities", &Omissions::abilities},
                                                    {"skills", &Omissions::skills},
                                                    {"gear", &Omissions::gear}});

class Player {
public:
    static std::unique_ptr<Player> make(PlayerKind kind, const Omissions& without);
    virtual ~Player() = default;

    void think();  // twice a second
    static constexpr int framesBetweenThoughts = 30;

protected:
    virtual void build() {}
    virtual void lead() {}

    Omissions without;

private:
    static bool followLesson();  // true while the tutorial waits for him
};
