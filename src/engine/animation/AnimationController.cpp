/*
 * Turns the XML of an animation into clips, states and rules, and keeps each result in one table
 * by name, so that later calls of named hand out the same object. Reader first copies the
 * controller that a file starts from, then takes clips, states and rules in that order, because
 * states hold the index of a clip and rules hold indexes of states. An entry that replaces another
 * takes over its index, so inherited references stay right. What cannot be read is logged, and
 * reading goes on.
 */
#include "engine/animation/AnimationController.h"

#include <algorithm>
#include <map>
#include <memory>

#include "engine/log/Log.h"
#include "engine/resources/Resources.h"

namespace {

std::map<std::string, std::unique_ptr<AnimationController>, std::less<>>& loaded() {
    static std::map<std::string, std::unique_ptr<AnimationController>, std::less<>> all;
    return all;
}

// The parts of "a, b,c", without spaces around them.
std::vector<std::string_view> listed(std::string_view text) {
    std::vector<std::string_view> parts;
    while (!text.empty()) parts.push_back(takeUpTo(',', text));
    return parts;
}

// The index is taken before the name is added, since growing the list may invalidate the iterator.
// For a new name it is the old size, where the name lands.
int findOrAdd(std::vector<std::string>& names, std::string_view name) {
    const auto found = std::ranges::find(names, name);
    const int index = static_cast<int>(found - names.begin());
    if (found == names.end()) names.emplace_back(name);
    return index;
}

template <class Named>
int findNamed(const std::vector<Named>& all, std::string_view name) {
    const auto found = std::ranges::find(all, name, &Named::name);
    return found == all.end() ? -1 : static_cast<int>(found - all.begin());
}

class Reader {
public:
    Reader(AnimationController& controller, std::string_view name) : controller(controller), file("animations/") {
        file += name;
    }

    void read(const XmlElement& root) {
        // The source is copied whole, so the changes below leave it as it was. Reading it may add
        // to the table, which leaves the reference to this controller valid.
        if (const auto source = root.attribute("from")) controller = AnimationController::named(*source);
        readClips(root);
        for (const XmlElement& child : root.children)
            if (child.name == "state") readState(child);
        // One rule of its own is enough to drop all that were copied. With none they stay, and
        // their state indexes still hold because states are replaced in place or appended, never
        // removed.
        if (root.child("go")) controller.rules.clear();
        for (const XmlElement& child : root.children) {
            if (child.name == "go")
                readRule(child);
            else if (child.name != "state" && child.name != "clip")
                complain(child, "an element", child.name, "clip, state or go");
        }
    }

private:
    void complain(const XmlElement& element, std::string_view what, std::string_view text, std::string_view expected) {
        logError("{}:{}: {} is \"{}\"; expected {}", file, element.line, what, text, expected);
    }

    void readClips(const XmlElement& root) {
        std::vector<std::string> names;
        // Inherited names go first and in order, because the tracks of inherited clips refer to
        // nodes by index.
        for (const AnimationController::Node& node : controller.nodes) names.push_back(node.name);
        for (const XmlElement& child : root.children) {
            if (child.name != "clip") continue;
            AnimationClip clip = AnimationClip::read(child, file, names);
            const int known = findNamed(controller.clips, clip.name);
            if (known < 0)
                controller.clips.push_back(std::move(clip));
            else
                controller.clips[known] = std::move(clip);
        }
        // The flags are worked out anew over all clips, since a clip just replaced may have been
        // the only one to move some node. Such a node stays in the list with its flags off, and
        // the animator then leaves it alone.
        controller.nodes.clear();
        for (std::string& name : names) controller.nodes.push_back({.name = std::move(name)});
        for (const AnimationClip& clip : controller.clips) {
            for (const AnimationClip::Track& track : clip.tracks) {
                AnimationController::Node& node = controller.nodes[track.node];
                node.moves |= !track.position.isEmpty();
                node.turns |= !track.rotation.isEmpty();
                node.grows |= !track.scale.isEmpty();
                node.blinks |= !track.active.empty();
            }
        }
    }

    float number(const XmlElement& element, std::string_view name, float otherwise) {
        const auto text = element.attribute(name);
        if (!text) return otherwise;
        const std::optional<float> value = parseFloat(*text);
        if (!value) complain(element, name, *text, "a number");
        return value.value_or(otherwise);
    }

    void readState(const XmlElement& element) {
        for (const auto& [name, text] : element.attributes)
            if (name != "name" && name != "clip" && name != "speed" && name != "hold")
                complain(element, "an attribute", name, "name, clip, speed or hold");
        const std::string_view name = element.attribute("name", ""), clip = element.attribute("clip", "");
        AnimationController::State state{.name = std::string(name), .id = AnimationController::idOf(name)};
        state.clip = findNamed(controller.clips, clip);
        state.speed = number(element, "speed", 1.0f);
        state.hold = number(element, "hold", 0.0f);
        // Only states with a known clip get into the list, because the animator uses the index of
        // the clip unchecked.
        if (state.clip < 0) return complain(element, "clip", clip, "the name of a clip");
        // A state of the same name keeps its place, so rules still point at it, and redefining the
        // first state does not change where play starts.
        const int known = findNamed(controller.states, name);
        if (known < 0)
            controller.states.push_back(std::move(state));
        else
            controller.states[known] = std::move(state);
    }

    void readRule(const XmlElement& element) {
        AnimationController::Rule rule;
        for (const auto& [name, text] : element.attributes) {
            if (name == "to") {
                rule.to = stateNamed(element, text);
            } else if (name == "from") {
                for (const std::string_view state : listed(text)) rule.from.push_back(stateNamed(element, state));
            } else if (name == "when") {
                for (const std::string_view condition : listed(text)) readCondition(element, condition, rule.when);
            } else if (name != "after" && name != "blend") {
                complain(element, "an attribute", name, "to, from, when, after or blend");
            }
        }
        // Rule::to starts as 0, so without this a rule that names no target would lead to the
        // first state.
        if (!element.attribute("to")) rule.to = stateNamed(element, "");
        rule.after = number(element, "after", rule.after);
        rule.blendSeconds = number(element, "blend", rule.blendSeconds);
        // One unknown state, as target or in the list, drops the whole rule. Leaving out just the
        // name could empty the list and make the rule fit any state.
        if (rule.to >= 0 && std::ranges::find(rule.from, -1) == rule.from.end())
            controller.rules.push_back(std::move(rule));
    }

    int stateNamed(const XmlElement& element, std::string_view name) {
        const int index = findNamed(controller.states, name);
        if (index < 0) complain(element, "a state", name, "one of this file's");
        return index;
    }

    // "moving", "!moving", "speed above 3" or "speed below 3"
    void readCondition(const XmlElement& element, std::string_view text,
                       std::vector<AnimationController::Condition>& conditions) {
        using Kind = AnimationController::Condition::Kind;
        AnimationController::Condition condition{.kind = Kind::IsSet, .parameter = 0};
        std::string_view name = text;
        if (text.starts_with('!')) {
            condition.kind = Kind::IsNotSet;
            name.remove_prefix(1);
        }
        if (const size_t space = name.find(' '); space != std::string_view::npos) {
            const std::string_view rest = name.substr(space + 1);
            // The limit is what follows the second space: "speed above 3" leaves "above 3" here,
            // and the text from position 5 is parsed. The minimum covers a missing second space,
            // where find gives npos and substr would throw.
            const std::optional<float> limit = parseFloat(rest.substr(std::min(rest.find(' '), rest.size())));
            if (!limit || !(rest.starts_with("above ") || rest.starts_with("below ")))
                return complain(element, "a condition", text, "flag, !flag, number above 3 or number below 3");
            condition.kind = rest.starts_with("above ") ? Kind::Above : Kind::Below;
            condition.number = *limit;
            name = name.substr(0, space);
        }
        // Parameters are numbered in the order that conditions first name them, and an animator's
        // own list begins with the same names in the same order.
        condition.parameter = findOrAdd(controller.parameters, name);
        conditions.push_back(condition);
    }

    AnimationController& controller;
    std::string file;
};

}  // namespace

const AnimationController& AnimationController::named(std::string_view name) {
    const auto found = loaded().find(name);
    if (found != loaded().end()) return *found->second;

    // Entered before it is read, so that one that starts from itself finds an empty one and ends.
    AnimationController& made = *loaded().emplace(name, std::make_unique<AnimationController>()).first->second;
    const std::string path = "animations/" + std::string(name);
    if (Resources::find(path, {".xml"}).empty())
        logError("there is no '{}'", path);
    else if (const std::optional<XmlElement> root = Resources::xml(path))
        Reader(made, name).read(*root);
    return made;
}

// References from named end here. An Animator keeps a pointer of this kind and has to be given its
// controller again before it goes on.
void AnimationController::forgetAll() { loaded().clear(); }

int AnimationController::idOf(std::string_view state) {
    uint32_t hash = 2166136261u;  // FNV-1a
    for (const char letter : state) hash = (hash ^ static_cast<uint8_t>(letter)) * 16777619u;
    return static_cast<int>(hash & 0x7fffffffu);  // never negative: -1 stands for none in the game's fields
}

int AnimationController::indexOf(int stateId) const {
    const auto found = std::ranges::find(states, stateId, &State::id);
    return found == states.end() ? -1 : static_cast<int>(found - states.begin());
}
