// Plays the states of an animation controller on the named objects below its own.
//
// Rules of the game hang on it (a hero fires only in its shooting state), so it runs the same without a window. It
// steps after the other components: flags that they set count in the same frame. docs/animation.md tells how to write
// one.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/scene/Component.h"

struct AnimationController;  // read from "animations/<name>": states with clips, rules that lead from one to another

class Animator : public Component {
public:
    static constexpr int stepOrder = 100;

    float speed = 1.0f;
    bool onRealTime = false;  // for menus, which move while the game is paused

    void setController(std::string_view name);

    // what the rules ask for; a name that none of them knows is remembered, and nothing follows
    void setFlag(std::string_view parameter, bool value);
    bool flag(std::string_view parameter) const;
    void setNumber(std::string_view parameter, float value);
    float number(std::string_view parameter) const;
    void trigger(std::string_view parameter);  // a flag that the transition it causes clears

    // "base.idle"; from its beginning, at once, whatever the rules say
    void play(std::string_view state, float blendSeconds = 0.0f);
    void play(int stateId, float blendSeconds = 0.0f);

    // The current state is, during a transition, the one being left. Without a controller there is none.
    bool isIn(std::string_view state) const { return isIn(idOf(state)); }
    bool isIn(int stateId) const { return this->stateId() == stateId; }
    std::string_view state() const;
    float normalizedTime() const;  // 1 at the end of the clip's first round, 2 at the end of the second
    bool isInTransition() const;
    float transitionProgress() const;  // 0 to 1; 0 outside transitions

    // States have numbers as well, for code that compares them each frame; -1 is none.
    static int idOf(std::string_view state);
    int stateId() const;

    Animator();
    ~Animator() override;
    void onCreate() override;
    void onEnable() override;  // starts again with the first state; flags stay as they are
    void onStep() override;
    void fields(Fields& f) override;

private:
    struct Playing;

    std::unique_ptr<Playing> playing;
    std::string controllerName;
};
