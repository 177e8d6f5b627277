// How a kind of particle is born, flies and fades; read from particles/ in the content.
//
//     <emitter name="sparks" material="fx_spark" burst="24" life="0.3 0.6" size="4 7" speed="150 320" spread="180"
//              gravity="390" stretch="0.05" colors="#fff3c4, #f8b94b, #e1641f" alphas="1, 1, 0"/>
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Math.h"
#include "engine/scene/RangedFloat.h"

class Fields;
class Material;

struct EmitterKind {
    std::string name, material;

    // birth
    int burst = 0;         // so many at once
    float rate = 0.0f;     // and so many a second
    float seconds = 0.0f;  // for so long; 0: until it is switched off
    float radius = 0.0f;   // of the ball in which they begin

    // flight: they leave upwards, turned by up to `spread` degrees
    RangedFloat speed{50.0f, 50.0f};
    float spread = 30.0f;
    float gravity = 0.0f;  // downwards, in units a second squared
    float drag = 0.0f;     // share of the speed lost in a second
    bool follows = false;  // they move with their object

    // looks; lists run over a particle's life in equal steps
    RangedFloat life{1.0f, 1.0f};  // in seconds
    RangedFloat size{10.0f, 10.0f};
    RangedFloat angle;     // at first, in degrees
    RangedFloat spin;      // degrees a second
    bool flat = false;     // they lie on the ground
    float stretch = 0.0f;  // so many seconds of its way are seen as one streak
    std::vector<float> sizes{1.0f};
    std::vector<Color> colors{Color()};
    std::vector<float> alphas{1.0f, 0.0f};

    void fields(Fields& f);

    static const EmitterKind* named(std::string_view name);  // none, with a message, if there is no such
    static void forgetAll();
};
