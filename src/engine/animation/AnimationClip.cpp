/*
 * Reads animation clips from XML and works out where each node stands at a given time.
 * AnimationClip::read() gives every child element a track, whose curves parse their own text into
 * keys and waves. The parsers return an empty text on success and otherwise a description of what
 * they expected, which the clip logs before it empties the track. In play, pose() brings the time
 * into the clip's length and lets each track add up its curves. Nodes are known by their index in
 * a list of names that the caller passes in, and the poses use the same indices.
 */
#include "engine/animation/AnimationClip.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <numbers>
#include <optional>
#include <utility>

#include "engine/log/Log.h"

namespace {

constexpr std::string_view expectedKey =
    "three numbers, after a time in seconds and a colon if it is not at the start, and how to get there";
constexpr std::string_view expectedWave =
    "wave or hop, three numbers, and perhaps x2 (twice a round) and +0.25 (a quarter ahead)";

constexpr std::pair<std::string_view, Easing> easings[] = {
    {"linear", Easing::Linear}, {"smooth", Easing::InOutQuad}, {"in", Easing::InQuad},         {"out", Easing::OutQuad},
    {"back", Easing::OutBack},  {"bounce", Easing::OutBounce}, {"elastic", Easing::OutElastic}};

// Returns an empty word when nothing is left, which the readers below take as the end.
std::string_view takeWord(std::string_view& text) {
    while (text.starts_with(' ')) text.remove_prefix(1);
    return takeUpTo(' ', text);
}

// Takes three numbers off the front; a single one stands for all three.
std::optional<Vec3> takeNumbers(std::string_view& text) {
    Vec3 numbers;
    int count = 0;
    while (count < 3) {
        // Each word is tried on a copy, so one that is no number stays in the text for the caller:
        // "2 bounce" gives (2, 2, 2) and leaves "bounce". Two numbers are refused, as are none.
        std::string_view rest = text;
        const std::optional<float> number = parseFloat(takeWord(rest));
        if (!number) break;
        numbers[count++] = *number;
        text = rest;
    }
    if (count == 1) return Vec3(numbers.x);
    return count == 3 ? std::optional(numbers) : std::nullopt;
}

// "0.2: value": takes the time off the front; it is 0 where none is given.
std::optional<float> takeTime(std::string_view& part) {
    return part.find(':') == std::string_view::npos ? 0.0f : parseFloat(takeUpTo(':', part));
}

// Switches stay in the order in which they are written, and Track::at() goes through them in that
// order.
std::string_view readSwitches(std::string_view text, std::vector<AnimationClip::Switch>& switches) {
    while (!text.empty()) {
        std::string_view part = takeUpTo(',', text);
        const std::optional<float> seconds = takeTime(part);
        const std::string_view value = takeWord(part);
        if (!seconds || (value != "true" && value != "false"))
            return "true or false, after a time in seconds and a colon";
        switches.push_back({*seconds, value == "true"});
    }
    return {};
}

}  // namespace

// Positions and scales are blended evenly and rotations along the arc. Activity can't be blended,
// so it changes over at a share of 0.5.
NodePose mix(const NodePose& from, const NodePose& to, float share) {
    return {.position = glm::mix(from.position, to.position, share),
            .rotation = slerp(from.rotation, to.rotation, share),
            .scale = glm::mix(from.scale, to.scale, share),
            .activity = share < 0.5f ? from.activity : to.activity};
}

// Parts already read stay in the curve when a later one fails, so the caller has to discard it
// then.
std::string_view AnimationCurve::read(std::string_view text, float atRest, float clipSeconds, bool loops) {
    rest = Vec3(atRest);
    while (!text.empty()) {
        const std::string_view part = takeUpTo(',', text);
        const bool isWave = part.starts_with("wave") || part.starts_with("hop");
        if (const std::string_view expected = isWave ? readWave(part) : readKey(part); !expected.empty())
            return expected;
    }
    if (keys.empty()) return {};
    // Equal times are refused as well as falling ones. at() searches the keys by time and divides
    // by the gap between two of them, which must not be 0.
    if (std::ranges::adjacent_find(keys, std::greater_equal(), &Key::seconds) != keys.end()) return "times that grow";
    // A curve whose first key comes later starts from its value at rest and moves on from there.
    if (keys.front().seconds > 0.0f) keys.insert(keys.begin(), {0.0f, rest, Easing::Linear, false});
    // Leads a loop back to its start: in a clip of 2 s, keys at 0 s and 1 s get a third at 2 s
    // with the first one's value. It jumps if the last key did. A key at the very end of the clip
    // prevents this, and the loop then snaps back.
    if (loops && keys.size() > 1 && keys.back().seconds < clipSeconds)
        keys.push_back({clipSeconds, keys.front().value, Easing::InOutQuad, keys.back().jumps});
    return {};
}

std::string_view AnimationCurve::readKey(std::string_view part) {
    const std::optional<float> seconds = takeTime(part);
    const std::optional<Vec3> value = takeNumbers(part);
    if (!seconds || !value) return expectedKey;
    Key key{*seconds, *value, Easing::InOutQuad, false};
    // A key that jumps has no easing: the value before it holds until its time has come.
    if (const std::string_view word = takeWord(part); word == "jump") {
        key.jumps = true;
    } else if (!word.empty()) {
        const auto found = std::ranges::find(easings, word, &std::pair<std::string_view, Easing>::first);
        if (found == std::end(easings))
            return "linear, smooth, in, out, back, bounce, elastic or jump after the numbers";
        key.easing = found->second;
    }
    // Words after the easing make the whole key invalid instead of being passed over.
    if (!takeWord(part).empty()) return expectedKey;
    keys.push_back(key);
    return {};
}

std::string_view AnimationCurve::readWave(std::string_view part) {
    Wave wave{.hops = takeWord(part) == "hop"};
    const std::optional<Vec3> size = takeNumbers(part);
    if (!size) return expectedWave;
    wave.size = *size;
    for (std::string_view word = takeWord(part); !word.empty(); word = takeWord(part)) {
        // The x is cut off before the number is parsed, but a sign belongs to the number. Both
        // options may come in either order, and the last of a kind counts.
        const bool isTimes = word.front() == 'x', isAhead = word.front() == '+' || word.front() == '-';
        const std::optional<float> number = parseFloat(isTimes ? word.substr(1) : word);
        if (!number || !(isTimes || isAhead)) return expectedWave;
        (isTimes ? wave.times : wave.ahead) = *number;
    }
    waves.push_back(wave);
    return {};
}

Vec3 AnimationCurve::at(float seconds, float clipSeconds) const {
    Vec3 value = rest;
    // Finds the first key after the given time, so at exactly a key's time that key already counts
    // as reached.
    const auto next = std::ranges::upper_bound(keys, seconds, {}, &Key::seconds);
    if (next != keys.begin()) {
        const Key& last = *std::prev(next);
        value = last.value;
        // After the last key its value holds, and so does the present one before a key that jumps.
        if (next != keys.end() && !next->jumps) {
            // Between 0 at 0 s and 10 at 1 s, a time of 0.25 s gives a share of 0.25, and with
            // linear easing 2.5.
            const float share = (seconds - last.seconds) / (next->seconds - last.seconds);
            value += (next->value - last.value) * ease(next->easing, share);
        }
    }
    for (const Wave& wave : waves) {
        // Waves are added on top of the keys. In a clip of 2 s, x2 and +0.25 at 0.5 s give 0.75
        // turns: a wave stands at -1 times its size there, a hop at about 0.71. A hop never goes
        // below 0 and touches it once a turn.
        const float turns = seconds / clipSeconds * wave.times + wave.ahead;
        constexpr float pi = std::numbers::pi_v<float>;
        value += wave.size * (wave.hops ? std::abs(std::sin(turns * pi)) : std::sin(turns * 2.0f * pi));
    }
    return value;
}

NodePose AnimationClip::Track::at(float seconds, float clipSeconds) const {
    // Rotation and scale without a curve get no turn and a size of 1, so a track that was emptied
    // leaves its node in its normal shape.
    NodePose pose{.position = position.at(seconds, clipSeconds),
                  .rotation = rotation.isEmpty() ? Quat() : fromEuler(rotation.at(seconds, clipSeconds)),
                  .scale = scale.isEmpty() ? Vec3(1.0f) : scale.at(seconds, clipSeconds)};
    // The last switch in the list whose time has come decides; before that the activity keeps its
    // default.
    for (const Switch& change : active)
        if (change.seconds <= seconds) pose.activity = change.isOn ? NodePose::Activity::On : NodePose::Activity::Off;
    return pose;
}

// Names missing from the list are added at its end, so clips read with the same list agree on the
// indices.
AnimationClip AnimationClip::read(const XmlElement& element, const std::string& file, std::vector<std::string>& nodes) {
    AnimationClip clip;
    const auto complain = [&](int line, std::string_view what, std::string_view text, std::string_view expected) {
        logError("{}:{}: {} in clip '{}' is \"{}\"; expected {}", file, line, what, clip.name, text, expected);
    };
    // Read before the other attributes so that complaints about them can name the clip, whatever
    // their order.
    clip.name = element.attribute("name", "");
    for (const auto& [name, text] : element.attributes) {
        if (name == "seconds") {
            clip.seconds = parseFloat(text).value_or(0.0f);
            // Catches unreadable text, which became 0, as well as 0 and negative numbers. The
            // length is a divisor later on, so it must be above 0.
            if (!(clip.seconds > 0.0f)) {
                complain(element.line, name, text, "a number above 0");
                clip.seconds = 1.0f;
            }
        } else if (name == "loop") {
            clip.loops = text != "false";
        } else if (name != "name") {
            complain(element.line, "an attribute", name, "name, seconds or loop");
        }
    }

    // The children come after all attributes of the clip, because their curves need its length and
    // whether it loops.
    for (const XmlElement& child : element.children) {
        const auto known = std::ranges::find(nodes, child.name);
        // For an unknown name the index is the list's present size, which is where the next line
        // puts it.
        Track& track = clip.tracks.emplace_back(Track{.node = static_cast<int>(known - nodes.begin())});
        if (known == nodes.end()) nodes.push_back(child.name);
        for (const auto& [name, text] : child.attributes) {
            // Stays as it is for an unknown attribute and so becomes its complaint; each reader
            // replaces it with its own result.
            std::string_view expected = "position, rotation, scale or active";
            if (name == "position")
                expected = track.position.read(text, 0.0f, clip.seconds, clip.loops);
            else if (name == "rotation")
                expected = track.rotation.read(text, 0.0f, clip.seconds, clip.loops);
            else if (name == "scale")
                expected = track.scale.read(text, 1.0f, clip.seconds, clip.loops);
            else if (name == "active")
                expected = readSwitches(text, track.active);
            if (expected.empty()) continue;
            complain(child.line, name + " of '" + child.name + "'", text, expected);
            // What earlier attributes gave this track is dropped too; only its node remains.
            track = {.node = track.node};  // it stands still
        }
    }
    return clip;
}

void AnimationClip::pose(double time, std::vector<NodePose>& poses) const {
    // Reckoned in double, since a float would lose the fractions of a second once the time has
    // grown large.
    const double length = seconds;
    // Rounding down also works for negative times: with a length of 2, a time of 5 becomes 1 and
    // -0.5 becomes 1.5. Clips that don't loop hold their first or last pose outside their length.
    const double inRound = loops ? time - std::floor(time / length) * length : std::clamp(time, 0.0, length);
    // The caller's list needs an entry for each node index; entries without a track in this clip
    // keep what they hold. If two tracks share a node, the later one wins.
    for (const Track& track : tracks) poses[track.node] = track.at(static_cast<float>(inRound), seconds);
}
