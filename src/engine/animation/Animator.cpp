/*
 * Moves the objects below its own by playing one state of a controller, or two while one blends
 * into the next. Each step adds the time passed to the running states, ends a blend that is due,
 * lets the rules choose a new state, and then writes the poses to the objects. Poses are offsets
 * from a rest placement, which is taken when an object is found and given back when another
 * controller is bound. Parameters set from outside take effect when the rules are next read, which
 * waits until no blend is running.
 */
#include "engine/animation/Animator.h"

#include <algorithm>
#include <utility>

#include "engine/animation/AnimationController.h"
#include "engine/log/Log.h"
#include "engine/scene/Fields.h"
#include "engine/time/Time.h"

// While next has a state, blendSeconds is above zero, because begin makes a change without a blend
// at once; the divisions by it rely on that.
struct Animator::Playing {
    struct Parameter {
        std::string name;
        float value = 0.0f;
        bool isTrigger = false;
    };
    struct Run {
        int state = -1;
        double time = 0.0;  // of the clip
    };
    struct Joint {
        Ref<SceneObject> object;
        Vec3 position;  // at rest, as the model was made
        Quat rotation;
        Vec3 scale;
        bool isActive;
    };

    const AnimationController* controller = nullptr;
    std::vector<Parameter> parameters;  // the controller's own come first, in its order
    Run current, next;                  // next: being blended in
    float blendSeconds = 0.0f, blendedSeconds = 0.0f;
    std::vector<Joint> joints;  // one for each of the controller's nodes
    std::vector<NodePose> poses, nextPoses;

    Parameter& parameter(std::string_view name) {
        const auto found = std::ranges::find(parameters, name, &Parameter::name);
        return found != parameters.end() ? *found : parameters.emplace_back(Parameter{.name = std::string(name)});
    }
    float value(std::string_view name) const {
        const auto found = std::ranges::find(parameters, name, &Parameter::name);
        return found != parameters.end() ? found->value : 0.0f;
    }

    const AnimationClip& clipOf(const Run& run) const { return controller->clips[controller->states[run.state].clip]; }
    // The time already includes the speed of the state: 1.5 seconds in a clip of 0.5 are 3 rounds,
    // reached after 0.75 seconds at speed 2.
    float rounds(const Run& run) const { return static_cast<float>(run.time / clipOf(run).seconds); }

    void bind(const AnimationController& wanted);
    void findJoints(const SceneObject& object);
    void begin(int state, float blend);
    void advance(float seconds);
    void followRules();
    bool fits(const AnimationController::Rule& rule) const;
    void place();
};

void Animator::Playing::bind(const AnimationController& wanted) {
    // This comes before the joints are emptied, so that findJoints later reads the rest placement
    // and not the last animated one.
    for (const Joint& joint : joints) {  // the old ones go back to rest
        if (!joint.object) continue;
        joint.object->setLocalPosition(joint.position);
        joint.object->setLocalRotation(joint.rotation);
        joint.object->setLocalScale(joint.scale);
        joint.object->setActive(joint.isActive);
    }
    controller = &wanted;
    joints.assign(wanted.nodes.size(), {});
    poses.resize(wanted.nodes.size());
    nextPoses.resize(wanted.nodes.size());
    const std::vector<Parameter> old = std::exchange(parameters, {});
    // The controller's names go first and in order, since conditions use their index directly. Old
    // values are then written over them by name, and names that this controller lacks are
    // appended, so a flag survives the change.
    for (const std::string& name : wanted.parameters) parameters.push_back({.name = name});
    for (const Parameter& known : old) parameter(known.name) = known;
}

void Animator::Playing::findJoints(const SceneObject& object) {
    for (size_t index = 0; index < joints.size(); ++index) {
        // An object already found keeps its rest values; reading them again while it is animated
        // would make the present pose the new rest.
        if (joints[index].object) continue;
        SceneObject* found = object.find(controller->nodes[index].name);
        if (!found) continue;  // a model need not have every part
        joints[index] = {.object = found,
                         .position = found->localPosition(),
                         .rotation = found->localRotation(),
                         .scale = found->localScale(),
                         .isActive = found->isActive()};
    }
}

void Animator::Playing::begin(int state, float blend) {
    next = {.state = state};
    blendSeconds = blend;
    blendedSeconds = 0.0f;
    // Without a blend, or with nothing to blend from, the state becomes current right away and
    // next is left empty. Otherwise current goes on as the state being left.
    if (blend <= 0.0f || current.state < 0) current = std::exchange(next, {});
}

void Animator::Playing::advance(float seconds) {
    // Both runs move on during a blend, and the new state keeps its time when it becomes current.
    // After a blend of 0.25 into a clip of 1 second at speed 1, about 0.25 rounds already count
    // towards hold and after.
    for (Run* run : {&current, &next})
        if (run->state >= 0) run->time += static_cast<double>(seconds * controller->states[run->state].speed);
    if (next.state >= 0) {
        blendedSeconds += seconds;
        if (blendedSeconds >= blendSeconds) current = std::exchange(next, {});
    }
    // A blend that ended just above lets the rules speak in the same step. During one they wait,
    // and a trigger set meanwhile keeps its value.
    if (next.state < 0) followRules();
}

void Animator::Playing::followRules() {
    if (rounds(current) < controller->states[current.state].hold) return;
    const auto rule =
        std::ranges::find_if(controller->rules, [this](const auto& candidate) { return fits(candidate); });
    if (rule == controller->rules.end()) return;
    // Only triggers named by the chosen rule are cleared. A rule back to the current state
    // restarts it only if it names a trigger, or else a flag that stays set could restart it every
    // step.
    bool wasTriggered = false;
    for (const AnimationController::Condition& condition : rule->when) {
        Parameter& parameter = parameters[condition.parameter];
        if (!parameter.isTrigger) continue;
        parameter.value = 0.0f;
        wasTriggered = true;
    }
    if (rule->to != current.state || wasTriggered) begin(rule->to, rule->blendSeconds);
}

bool Animator::Playing::fits(const AnimationController::Rule& rule) const {
    if (!rule.from.empty() && std::ranges::find(rule.from, current.state) == rule.from.end()) return false;
    if (rounds(current) < rule.after) return false;
    return std::ranges::all_of(rule.when, [this](const AnimationController::Condition& condition) {
        const float value = parameters[condition.parameter].value;
        using enum AnimationController::Condition::Kind;
        if (condition.kind == Above) return value > condition.number;
        if (condition.kind == Below) return value < condition.number;
        return (value != 0.0f) == (condition.kind == IsSet);
    });
}

void Animator::Playing::place() {
    // A clip writes only the nodes that it moves, so the others must be cleared of what the last
    // frame left.
    std::ranges::fill(poses, NodePose());
    clipOf(current).pose(current.time, poses);
    if (next.state >= 0) {
        std::ranges::fill(nextPoses, NodePose());
        clipOf(next).pose(next.time, nextPoses);
        const float share = ease(Easing::InOutQuad, std::min(blendedSeconds / blendSeconds, 1.0f));
        for (size_t index = 0; index < poses.size(); ++index) poses[index] = mix(poses[index], nextPoses[index], share);
    }
    for (size_t index = 0; index < joints.size(); ++index) {
        const Joint& joint = joints[index];
        SceneObject* object = joint.object.get();
        if (!object) continue;
        const AnimationController::Node& node = controller->nodes[index];
        const NodePose& pose = poses[index];
        // The flags are true for what any clip of the controller moves, so a part that the current
        // clip leaves out returns to rest, and what no clip touches is left to other code.
        if (node.moves) object->setLocalPosition(joint.position + pose.position);
        if (node.turns) object->setLocalRotation(joint.rotation * pose.rotation);
        if (node.grows) object->setLocalScale(joint.scale * pose.scale);
        if (node.blinks)
            object->setActive(pose.activity == NodePose::Activity::AtRest ? joint.isActive
                                                                          : pose.activity == NodePose::Activity::On);
    }
}

Animator::Animator() : playing(std::make_unique<Playing>()) {}
Animator::~Animator() = default;

void Animator::setController(std::string_view name) {
    controllerName = name;
    static const AnimationController none;
    playing->bind(name.empty() ? none : AnimationController::named(name));
    // The old runs hold indexes into the states of the former controller, so they are dropped
    // before anything uses them.
    playing->current = playing->next = {};
    setStepping(!playing->controller->states.empty());
    if (isAwake()) onEnable();
}

// The copy is there because setController takes a view and assigns it to controllerName itself.
void Animator::onCreate() { setController(std::string(controllerName)); }

void Animator::onEnable() {
    if (playing->controller->states.empty()) return;
    playing->findJoints(object());
    playing->current = playing->next = {};
    playing->begin(0, 0.0f);
    playing->place();
}

void Animator::onStep() {
    const float seconds = (onRealTime ? Time::unscaledDelta() : Time::delta()) * speed;
    if (seconds == 0.0f) return;
    playing->advance(seconds);
    playing->place();
}

void Animator::setFlag(std::string_view parameter, bool value) { setNumber(parameter, value ? 1.0f : 0.0f); }
bool Animator::flag(std::string_view parameter) const { return number(parameter) != 0.0f; }
void Animator::setNumber(std::string_view parameter, float value) {
    Playing::Parameter& changed = playing->parameter(parameter);
    // Setting a value by hand ends its life as a trigger, so a rule will no longer clear it.
    changed.isTrigger = false;
    changed.value = value;
}
float Animator::number(std::string_view parameter) const { return playing->value(parameter); }

void Animator::trigger(std::string_view parameter) {
    Playing::Parameter& triggered = playing->parameter(parameter);
    triggered.isTrigger = true;
    triggered.value = 1.0f;
}

void Animator::play(std::string_view state, float blendSeconds) {
    // Without a controller the call is quietly ignored. With one, an unknown name is logged, and
    // the call by number then does nothing.
    if (playing->controller->indexOf(idOf(state)) < 0 && !controllerName.empty())
        logWarning("animation '{}' has no state '{}'", controllerName, state);
    play(idOf(state), blendSeconds);
}

void Animator::play(int stateId, float blendSeconds) {
    const int state = playing->controller->indexOf(stateId);
    if (state < 0) return;
    playing->begin(state, blendSeconds);
    // Without a blend, the objects take the new pose here and need not wait for the next step.
    playing->place();
}

int Animator::idOf(std::string_view state) { return AnimationController::idOf(state); }

int Animator::stateId() const {
    return playing->current.state < 0 ? -1 : playing->controller->states[playing->current.state].id;
}

std::string_view Animator::state() const {
    return playing->current.state < 0 ? std::string_view() : playing->controller->states[playing->current.state].name;
}

float Animator::normalizedTime() const { return playing->current.state < 0 ? 0.0f : playing->rounds(playing->current); }
bool Animator::isInTransition() const { return playing->next.state >= 0; }

float Animator::transitionProgress() const {
    return isInTransition() ? std::min(playing->blendedSeconds / playing->blendSeconds, 1.0f) : 0.0f;
}

void Animator::fields(Fields& f) {
    Component::fields(f);
    f("controller", controllerName);
    f("speed", speed);
    f("onRealTime", onRealTime);
}
