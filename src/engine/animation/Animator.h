// Plays the states of an animation controller on the named objects below its own.
//
// Rules of the game hang on it (a hero fires only in its shooting state), so it runs the same without a window.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"

struct AnimationController;  // read from "animations/<name>": states with clips, transitions, parameters

class Animator : public Component {
public:
    float speed = 1.0f;

    void setController(std::string_view name);

    void setFlag(std::string_view parameter, bool value);
    bool flag(std::string_view parameter) const;
    void setNumber(std::string_view parameter, float value);
    float number(std::string_view parameter) const;
    void trigger(std::string_view parameter);  // a flag that the transition it causes clears

    void play(std::string_view state, float blendSeconds = 0.0f);  // "base.idle"; at once, whatever the transitions say

    bool isIn(std::string_view state) const;  // the current one; during a transition the one being left
    std::string_view state() const;
    float normalizedTime() const;  // 1 at the end of the clip's first round, 2 at the end of the second
    bool isInTransition() const;
    float transitionProgress() const;  // 0 to 1; 0 outside transitions

    Animator();
    ~Animator() override;
    void onEnable() override;
    void onStep() override;
    void fields(Fields& f) override;

private:
    struct Playing;
    std::unique_ptr<Playing> playing;
    std::string controllerName;
};
