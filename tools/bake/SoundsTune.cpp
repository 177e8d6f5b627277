/*
 * Reads instruments and tunes from XML and turns the written steps into notes with a beat, a
 * length, a frequency and a loudness. A tune starts with a copy of the band, adds its own
 * instruments, reads the sections and then walks through their order, playing each part over the
 * section's chords. The order of reading matters: parts are checked against the band, and a
 * section may start from an earlier one. Mistakes go to the element's fail, and the code counts on
 * it not to return.
 */
#include "SoundsTune.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <optional>
#include <sstream>

#include "SynthSource.h"

namespace bake {
namespace {

// Semitones above C of the lowest octave.
using Pitch = int;

// Pitch 57 is the A of octave 4, 4 * 12 + 9, at 440 Hz; pitch 45 is an octave lower, at 220 Hz.
float frequencyOf(Pitch pitch) { return 440.0f * std::exp2(static_cast<float>(pitch - 57) / 12.0f); }
Pitch pitchOf(float frequency) { return static_cast<Pitch>(std::lround(57 + 12 * std::log2(frequency / 440.0f))); }

// The tones count from the root, not from the bass, so a bass behind a slash changes only degree 1
// and its octaves.
struct Chord {
    Pitch root = 0;          // 0 to 11
    Pitch bass = 0;          // the same, unless written behind a slash
    std::vector<int> tones;  // third, fifth, seventh ... above the root

    // Its tone of that degree: 1 is the bass, 3 the third, 8 the bass an octave higher, 10 the third.
    std::optional<Pitch> tone(int degree, int octave) const {
        // Degree 10 is 3 within the octave and one octave up; 3 then picks the first entry of
        // tones, 5 the second and 7 the third.
        const int within = (degree - 1) % 7 + 1, above = octave + (degree - 1) / 7;
        if (within == 1) return bass + 12 * above;
        const auto index = static_cast<size_t>(within / 2 - 1);
        if (within % 2 == 0 || index >= tones.size()) return {};
        return root + tones[index] + 12 * above;
    }
    // All tones, each in the octave that begins at the lowest one: so the hand hardly moves from chord to chord.
    std::vector<Pitch> near(Pitch lowest) const {
        // The 12 added inside keeps the remainder from going below 0. A minor from 48 gives 57, 48
        // and 52: its third and fifth wrap round to below the root. A bass behind a slash is not
        // added.
        std::vector<Pitch> found{lowest + (root - lowest % 12 + 12) % 12};
        for (const int tone : tones) found.push_back(lowest + (root + tone - lowest % 12 + 12) % 12);
        return found;
    }
};

// The element stays with the part because its steps are read only when the part is played, again
// for each time the section comes in the order.
struct Part {
    std::string instrument;
    XmlElement element;
    int stepsPerBar = 8;
    int octave = 4;  // of the chord's tones
    float level = 1.0f;
    bool isInherited = false;  // from the section that this one starts from
};

struct Section {
    std::vector<std::vector<Chord>> bars;  // one or more in each
    std::vector<Part> parts;
};

std::optional<Chord> readChord(const std::string& name) {
    // Semitones above the root, in the order in which the degrees look them up: the third or what
    // stands for it, the fifth, the seventh. So degree 3 of a sus4 chord is the fourth, and "5"
    // has the fifth twice to keep degree 5 in its place.
    static const std::map<std::string, std::vector<int>> kinds = {
        {"", {4, 7}},     {"m", {3, 7}},     {"7", {4, 7, 10}}, {"m7", {3, 7, 10}},  {"maj7", {4, 7, 11}},
        {"6", {4, 7, 9}}, {"m6", {3, 7, 9}}, {"dim", {3, 6}},   {"dim7", {3, 6, 9}}, {"m7b5", {3, 6, 10}},
        {"aug", {4, 8}},  {"sus4", {5, 7}},  {"sus2", {2, 7}},  {"5", {7, 7}},       {"mmaj7", {3, 7, 11}}};
    const auto rootIn = [](const std::string& text) { return bake::frequencyOf(text + "4"); };
    const size_t slash = name.find('/');
    const std::string upper = name.substr(0, slash);
    const size_t rootLength = upper.size() > 1 && (upper[1] == '#' || upper[1] == 'b') ? 2 : 1;
    const auto root = rootIn(upper.substr(0, rootLength));
    const auto bass = slash == std::string::npos ? root : rootIn(name.substr(slash + 1));
    // A name too short for a root would make substr throw; "?" is not in the table and leads to
    // the empty result.
    const auto kind = kinds.find(upper.size() < rootLength ? "?" : upper.substr(rootLength));
    if (!root || !bass || kind == kinds.end()) return {};
    return Chord{.root = pitchOf(*root) % 12, .bass = pitchOf(*bass) % 12, .tones = kind->second};
}

// Reads one part of a section and plays it over the section's chords.
class PartReader {
public:
    // Keeps references, so the part, the instrument and the section must outlive the reader.
    PartReader(const Part& part, const Instrument& instrument, int beatsPerBar, const Section& section)
        : part(part), element(part.element), instrument(instrument), section(section), beatsPerBar(beatsPerBar) {}

    // Repeats the written steps until the section is full: two bars go four times into a section
    // of eight, while three are refused. The notes start at the beat given by from, where the
    // section begins in the tune.
    void play(double from, std::vector<Note>& notes) {
        readSteps();
        if (steps.empty()) return;
        const size_t bars = steps.size() / static_cast<size_t>(part.stepsPerBar);
        if (bars == 0 || section.bars.size() % bars != 0)
            element.fail(fmt::format("expected a number of bars that goes into the section's {}, not {}",
                                     section.bars.size(), bars));
        const double step = static_cast<double>(beatsPerBar) / part.stepsPerBar;
        const size_t total = section.bars.size() * static_cast<size_t>(part.stepsPerBar);
        for (size_t index = 0; index < total; ++index) {
            const Step& now = steps[index % steps.size()];
            if (now.text == "." || now.text == "-") continue;
            // The hold may run over a bar line or into the part's next repeat, but it ends with
            // the section.
            size_t end = index + 1;
            while (end < total && steps[end % steps.size()].text == "-") ++end;
            // Only the last step is scaled by legato: with 0.9 and steps of half a beat, a note
            // held for two more steps lasts (3 - 1 + 0.9) * 0.5 = 1.45 beats. It keeps the chord
            // of its first step.
            const double length = (static_cast<double>(end - index) - 1.0 + instrument.legato) * step;
            add(now, chordAt(index), from + static_cast<double>(index) * step, length, notes);
        }
    }

private:
    struct Step {
        std::string text;
        XmlElement::Line line;
    };

    void readSteps() {
        const std::vector<XmlElement::Line> lines = element.lines();
        if (lines.empty()) return;  // it only silences an inherited part
        for (const XmlElement::Line& line : lines) {
            std::istringstream stream(line.text);
            for (std::string word; stream >> word;) {
                if (word == "|")
                    expectFullBar(line);
                else if (instrument.pitch > 0.0f)
                    for (const char letter : word) steps.push_back({std::string(1, letter), line});
                else
                    steps.push_back({word, line});
            }
        }
        expectFullBar(lines.back());
    }

    void expectFullBar(const XmlElement::Line& line) const {
        // Counts from the start of the part, so a | left out between two full bars is no mistake.
        if (const size_t over = steps.size() % static_cast<size_t>(part.stepsPerBar); over != 0)
            element.fail(line, fmt::format("expected {} steps in this bar, not {}", part.stepsPerBar, over));
    }

    const Chord& chordAt(size_t index) const {
        const auto perBar = static_cast<size_t>(part.stepsPerBar);
        const std::vector<Chord>& chords = section.bars[index / perBar];
        // Multiplies before it divides, to share the steps as evenly as whole numbers allow: three
        // chords over 8 steps get 3, 3 and 2 of them.
        return chords[index % perBar * chords.size() / perBar];
    }

    void add(const Step& step, const Chord& chord, double beat, double length, std::vector<Note>& notes) const {
        std::string text = step.text;
        float loudness = part.level;
        if (text.ends_with('!')) loudness *= 1.35f, text.pop_back();
        if (text.ends_with('?')) loudness *= 0.6f, text.pop_back();
        // Takes loudness by reference, so that the changes for X and o below still count.
        const auto put = [&](float frequency) { notes.push_back({beat, length, frequency, loudness}); };
        if (instrument.pitch > 0.0f) {
            if (text == "X") loudness *= 1.3f;
            if (text == "o") loudness *= 0.5f;
            if (text != "x" && text != "X" && text != "o")
                element.fail(step.line, fmt::format("expected x, X, o, . or - for a drum, not \"{}\"", text));
            return put(instrument.pitch);
        }
        if (text == "*") {
            for (const Pitch pitch : chord.near(12 * part.octave)) put(frequencyOf(pitch));
            return;
        }
        std::istringstream together(text);
        for (std::string name; std::getline(together, name, '+');) {
            const bool isDegree =
                !name.empty() && name.size() < 3 && name.find_first_not_of("0123456789") == std::string::npos;
            // A 0 counts as 1. A degree that the chord lacks is tried as a note name like other
            // text, and refused if that gives no frequency.
            const auto tone = isDegree ? chord.tone(std::max(1, std::stoi(name)), part.octave) : std::nullopt;
            const auto frequency = tone ? std::optional(frequencyOf(*tone)) : bake::frequencyOf(name);
            if (!frequency)
                element.fail(step.line, fmt::format("{}, a tone of the chord such as 1, 3 or 5, * for all of it, "
                                                    ". for a rest or - to go on, not \"{}\"",
                                                    expectedNote, name));
            put(*frequency);
        }
    }

    const Part& part;
    const XmlElement& element;
    const Instrument& instrument;
    const Section& section;
    int beatsPerBar;
    std::vector<Step> steps;
};

void readInstruments(const XmlElement& parent, Band& band) {
    for (const XmlElement& element : parent.children("instrument")) {
        Instrument instrument;
        // The value already in the field serves as the default, so the struct decides what a
        // missing attribute means.
        const auto number = [&](const char* name, float& value) {
            value = static_cast<float>(element.number(name, value));
        };
        number("level", instrument.level), number("pan", instrument.pan), number("room", instrument.room);
        number("legato", instrument.legato), number("pitch", instrument.pitch);
        for (const XmlElement& child : element.children()) {
            if (auto layer = readLayer(child))
                instrument.patch.layers.push_back(std::move(*layer));
            else if (const auto effect = readEffect(child))
                instrument.effects.push_back(*effect);
            else
                child.fail(fmt::format("expected a wave or an effect, not <{}>", child.name()));
        }
        if (instrument.patch.layers.empty()) element.fail("expected at least one wave");
        // Replaces an instrument of the same name, so a tune can change one of the band's.
        band[element.text("name")] = std::move(instrument);
    }
}

std::map<std::string, Section> readSections(const XmlElement& root, const Band& band, int beatsPerBar) {
    std::map<std::string, Section> sections;
    for (const XmlElement& element : root.children("section")) {
        Section section;
        if (element.has("from")) {
            const auto base = sections.find(element.text("from"));
            if (base == sections.end())
                element.fail(fmt::format("expected an earlier section, not \"{}\"", element.text("from")));
            section = base->second;
        }
        // New chords replace the inherited ones as a whole; otherwise their bars would be added
        // behind the old ones.
        if (element.has("chords")) section.bars.clear();
        for (const std::string& bar : element.words("chords")) {
            std::vector<Chord>& chords = section.bars.emplace_back();
            std::istringstream names(bar);
            for (std::string name; std::getline(names, name, ',');) {
                const auto chord = readChord(name);
                if (!chord) element.fail(fmt::format("expected a chord such as Dm, A7 or Bb/F, not \"{}\"", name));
                chords.push_back(*chord);
            }
        }
        if (section.bars.empty()) element.fail("expected chords");

        // Marked before the section's own parts are read: one of those replaces the inherited
        // parts of its instrument, but two new parts for the same instrument both stay.
        for (Part& part : section.parts) part.isInherited = true;
        for (const XmlElement& child : element.children("part")) {
            const std::string instrument = child.text("play");
            if (!band.contains(instrument)) child.fail(fmt::format("nobody in the band plays \"{}\"", instrument));
            const int usualSteps = band.at(instrument).pitch > 0.0f ? 4 * beatsPerBar : 2 * beatsPerBar;
            Part part{.instrument = instrument,
                      .element = child,
                      .stepsPerBar = child.whole("steps", usualSteps),
                      .octave = child.whole("octave", 4),
                      .level = static_cast<float>(child.number("level", 1))};
            if (part.stepsPerBar < 1) child.fail("expected at least one step in a bar");
            std::erase_if(section.parts,
                          [&](const Part& old) { return old.isInherited && old.instrument == instrument; });
            section.parts.push_back(std::move(part));
        }
        sections.insert_or_assign(element.text("name"), std::move(section));
    }
    return sections;
}

}  // namespace

Band readBand(const Path& file) {
    Band band;
    const XmlSource xml(file, "band");
    readInstruments(xml.root(), band);
    xml.expectNothingElse();
    return band;
}

Tune readTune(const Path& file, const Band& band) {
    const XmlSource xml(file, "tune");
    const XmlElement root = xml.root();
    Tune tune;
    tune.beatsPerMinute = root.number("tempo");
    if (tune.beatsPerMinute < 20) root.fail("expected a tempo from 20 beats a minute up");
    tune.swing = root.number("swing", 0);
    tune.loudness = static_cast<float>(root.number("loudness", tune.loudness));
    tune.roomSeconds = static_cast<float>(root.number("room", tune.roomSeconds));
    tune.isLoop = root.yes("loop");
    // Must come before the tune's own instruments are read, or the copy would wipe them out.
    tune.band = band;
    readInstruments(root, tune.band);

    const int beatsPerBar = root.whole("beats", 4);
    const std::map<std::string, Section> sections = readSections(root, tune.band, beatsPerBar);
    for (const std::string& name : root.words("order")) {
        const auto section = sections.find(name);
        if (section == sections.end())
            root.fail(fmt::format("expected the names of sections in order, not \"{}\"", name));
        // The parts of a section start at the same beat, since the length grows only after them.
        // An instrument with two parts gets the notes of one after those of the other, so its list
        // need not be in order of time.
        for (const Part& part : section->second.parts)
            PartReader(part, tune.band.at(part.instrument), beatsPerBar, section->second)
                .play(tune.beats, tune.parts[part.instrument]);
        tune.beats += static_cast<double>(section->second.bars.size()) * beatsPerBar;
    }
    if (tune.beats == 0) root.fail("expected the order of the sections");
    xml.expectNothingElse();
    return tune;
}

}  // namespace bake
