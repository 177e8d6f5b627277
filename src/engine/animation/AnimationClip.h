// A movement of named nodes over time: a walk, a recoil. Written in text; docs/animation.md shows how.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Math.h"
#include "engine/resources/Xml.h"
#include "engine/tweens/Tween.h"

// How far a node is from its place at rest. Models of all sizes and builds can share a clip, since it only adds to
// that.
struct NodePose {
    Vec3 position;
    Quat rotation;
    Vec3 scale{1.0f};
    enum class Activity : uint8_t { AtRest, On, Off } activity = Activity::AtRest;
};
NodePose mix(const NodePose& from, const NodePose& to, float share);

// Three numbers that change over a clip's time: between keys, and swinging in waves on top of them.
class AnimationCurve {
public:
    // Reads "30 0 0, 0.2: 45 0 0 out, wave 0 5 0 x2"; says what it expected when it cannot. `atRest` is the value of an
    // empty curve, and of one that starts later.
    std::string_view read(std::string_view text, float atRest, float clipSeconds, bool loops);

    bool isEmpty() const { return keys.empty() && waves.empty(); }
    Vec3 at(float seconds, float clipSeconds) const;

private:
    struct Key {
        float seconds;
        Vec3 value;
        Easing easing;  // on the way to it
        bool jumps;     // no way, there at once
    };
    struct Wave {
        Vec3 size;
        float times = 1.0f;  // in a round of the clip
        float ahead = 0.0f;  // share of one wave
        bool hops;           // the lower half is turned up
    };

    std::string_view readKey(std::string_view part);
    std::string_view readWave(std::string_view part);

    Vec3 rest;
    std::vector<Key> keys;
    std::vector<Wave> waves;
};

struct AnimationClip {
    struct Switch {
        float seconds;
        bool isOn;
    };
    struct Track {
        int node;  // among the names of the animation set
        AnimationCurve position, rotation, scale;
        std::vector<Switch> active;

        NodePose at(float seconds, float clipSeconds) const;
    };

    std::string name;
    float seconds = 1.0f;
    bool loops = true;
    std::vector<Track> tracks;

    // Names of nodes that are new are added to the list.
    static AnimationClip read(const XmlElement& element, const std::string& file, std::vector<std::string>& nodes);

    void pose(double time, std::vector<NodePose>& poses) const;  // of the nodes that it moves
};
