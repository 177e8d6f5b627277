// Reads what people write about sounds: layers, notes and effects.
//
// A layer is an element named after its wave, an effect one named after what it does:
//
//     <saw level="0.6" detune="0.2" voices="3" lowpass="2x 9x@0.05 4x@0.4" attack="0.01" decay="0.5" sustain="0.6"/>
//     <noise level="0.2" highpass="5000" decay="0.03"/>
//     <reverb seconds="1.2" mix="0.15"/>
//
// Several values are the way of one value through time: "2x 9x@0.05" starts at 2 and is at 9 after 0.05 seconds. An x
// means: times the frequency of the note. content/sounds/README.md lists all attributes.
#pragma once

#include <optional>

#include "SynthEffects.h"
#include "XmlSource.h"

namespace bake {

// A time that a sound can take: nobody waits for a minute.
float readSeconds(const XmlElement& element, const char* name, float otherwise);
std::optional<Layer> readLayer(const XmlElement& element);    // none if it isn't called like a wave
std::optional<Effect> readEffect(const XmlElement& element);  // none if it isn't called like an effect

std::optional<float> frequencyOf(const std::string& note);  // of "C5", "F#4", "Bb3"; none for anything else
constexpr char expectedNote[] = "expected a note such as C4, F#5 or Bb3";

}  // namespace bake
