// What a kind of model can do: its clips, the states that play them, and the rules that lead from one to the next.
// docs/animation.md describes the files.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/AnimationClip.h"

struct AnimationController {
    struct Node {
        std::string name;
        bool moves = false, turns = false, grows = false, blinks = false;  // in any clip: then it is always ours
    };
    struct State {
        std::string name;
        int id = 0;
        int clip = 0;
        float speed = 1.0f;
        float hold = 0.0f;  // rounds before any rule applies
    };
    struct Condition {
        enum class Kind { IsSet, IsNotSet, Above, Below } kind;
        int parameter;
        float number = 0.0f;
    };
    struct Rule {
        std::vector<int> from;  // states; none: any
        int to = 0;
        std::vector<Condition> when;
        float after = 0.0f;  // rounds spent in the state
        float blendSeconds = 0.15f;
    };

    std::vector<Node> nodes;
    std::vector<std::string> parameters;
    std::vector<AnimationClip> clips;
    std::vector<State> states;  // the first is where it starts
    std::vector<Rule> rules;    // in order; the first that fits decides

    // Read once from "animations/<name>". A missing or broken one is reported, and models with it stand still.
    static const AnimationController& named(std::string_view name);
    static void forgetAll();  // for tests that change content

    static int idOf(std::string_view state);
    int indexOf(int stateId) const;  // -1: there is no such state
};
