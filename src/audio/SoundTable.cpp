/*
 * Builds the sounds, playlists, groups and mixes of data/cues and finds them by name. The first
 * call of instance() reads the file in two passes: enter() makes the named objects, then the
 * collected fillings read their fields and check them. Later lookups come through the named()
 * functions and readField(), which the fillings themselves use as well. A sound that the table
 * lacks is looked for as a recording and then kept.
 */
#include "audio/SoundTable.h"

#include <algorithm>
#include <optional>
#include <set>

#include "audio/SoundCue.h"
#include "audio/Within.h"
#include "engine/log/Log.h"
#include "engine/resources/Resources.h"
#include "engine/scene/Scene.h"

namespace {

constexpr std::string_view file = "data/cues";

// An optional, so that forgetAll() can empty it and the next instance() reads the file anew.
std::optional<SoundTable>& loaded() {
    static std::optional<SoundTable> table;
    return table;
}

template <class... Values>
void complain(const XmlElement& element, fmt::format_string<Values...> text, Values&&... values) {
    logError("{}:{}: {}", file, element.line, fmt::format(text, std::forward<Values>(values)...));
}

void fillFrom(const XmlElement& element, auto&& readFields) {
    Fields given(element, file, Scene::root(), Scene::root());
    std::string name;
    // enter() knows the name already; it is read again so that reportUnknown() does not take it
    // for a stray attribute.
    given("name", name);
    readFields(given);
    given.reportUnknown("a " + element.name);
}

// Searches depth first for inner among all that outer plays. seen ends the search in a ring that
// inner is not part of: looking for A from B, where B and C play each other, stops on coming back
// to B.
bool plays(const ISound* outer, const ISound* inner, std::set<const ISound*>& seen) {
    if (outer == inner) return true;
    const auto* cue = dynamic_cast<const SoundCue*>(outer);
    return cue && seen.insert(cue).second && std::ranges::any_of(cue->elements, [&](const SoundCueElement& each) {
               return plays(each.sound, inner, seen);
           });
}

// Runs right after the cue's own filling, when later cues still have no elements. If A plays B and
// B plays A, the check of A finds nothing, and that of B finds the ring and cuts it there. The
// element stays without a sound, and playElement passes over it.
void check(const XmlElement& said, SoundCue& cue) {
    if (cue.elements.empty()) complain(said, "cue '{}' plays nothing: it has no element", cue.name());
    for (SoundCueElement& element : cue.elements) {
        std::set<const ISound*> seen;
        if (!element.sound || !plays(element.sound, &cue, seen)) continue;
        complain(said, "cue '{}' plays itself, by way of '{}'", cue.name(), element.sound->name());
        element.sound = nullptr;
    }
}

void check(const XmlElement& said, const SoundClip& clip) {
    // Asks for the attribute, not for audioClip, so a clip that is named but did not load gets no
    // complaint here.
    if (!said.attribute("clip")) complain(said, "'{}' names no clip to play", clip.name());
}

void check(const XmlElement& said, MusicCue& music) {
    check(said, static_cast<const SoundClip&>(music));
    if (!music.audioClip) return;
    // Valid starts run from 0 to one below the sample count: of 1000 samples, 999 is the last and
    // 1000 is outside.
    const auto isOutside = [end = music.audioClip->sampleCount()](int sample) { return sample < 0 || sample >= end; };
    int& first = music.firstPlaySampleCountStartPoint;
    std::vector<int>& later = music.possibleSampleCountStartPoints;
    if (!isOutside(first) && std::ranges::none_of(later, isOutside)) return;
    complain(said, "'{}' has only {} samples to start at", music.name(), music.audioClip->sampleCount());
    // One complaint covers both repairs: a bad first start becomes 0, bad later ones are dropped.
    if (isOutside(first)) first = 0;
    std::erase_if(later, isOutside);
}

}  // namespace

SoundTable& SoundTable::instance() {
    if (!loaded()) loaded().emplace().read();  // it exists meanwhile: its sounds look each other up
    return *loaded();
}

// Raw pointers to sounds and playlists from before must not be used after this. Groups are shared,
// so whoever holds one keeps it.
void SoundTable::forgetAll() { loaded().reset(); }

void SoundTable::read() {
    const std::optional<XmlElement> root = Resources::xml(file);
    // Without the file the table stays empty, and sounds can still be found as recordings.
    if (!root) return;
    // The fillings wait until every name is entered, so a cue may play a sound that stands further
    // down. They refer to elements of root and therefore have to run before this method returns.
    Work fillings;
    for (const XmlElement& element : root->children) enter(element, fillings);
    for (const auto& fill : fillings) fill();
}

void SoundTable::enter(const XmlElement& element, Work& fillings) {
    const std::string name(element.attribute("name", ""));
    if (name.empty()) return complain(element, "a {} needs a name", element.name);
    if (element.name == "clip") return enterSound<SoundClip>(element, name, fillings);
    if (element.name == "cue") return enterSound<SoundCue>(element, name, fillings);
    if (element.name == "music") return enterSound<MusicCue>(element, name, fillings);

    if (element.name == "playlist") {
        const auto [place, isNew] = playlists.try_emplace(name);
        // The first playlist of a name stays, and the second is not read.
        if (!isNew) return complain(element, "there are two playlists '{}'", name);
        // Holds a reference into playlists, so entries must keep their place while more are added.
        fillings.push_back([&element, &list = place->second] {
            fillFrom(element, [&](Fields& f) { list.fields(f); });
            // Null entries go first, so that a list of nothing else is reported as empty.
            std::erase(list.tracks, nullptr);
            if (list.tracks.empty()) complain(element, "there is no music in this playlist");
        });
    } else if (element.name == "group") {
        const auto [place, isNew] = groups.try_emplace(name, std::make_shared<AudioGroup>());
        if (!isNew) return complain(element, "there are two groups '{}'", name);
        // Read at once, unlike the others: a group has a volume and refers to nothing further
        // down.
        fillFrom(element, [&](Fields& f) { readWithin(f, "volume", place->second->volume, 0.0f, 1.0f); });
    } else if (element.name == "mix") {
        // Put off until the groups are known, so a mix may stand before them in the file.
        fillings.push_back([this, &element, name] { enterMix(element, name); });
    } else {
        complain(element, "a {} is none of clip, cue, music, playlist, group and mix", element.name);
    }
}

// Each attribute but the name is a group with its volume. A mix without any leaves no entry, and
// useMix() then returns false for it. Two mixes of one name merge, and the later one wins where
// both name a group.
void SoundTable::enterMix(const XmlElement& element, const std::string& name) {
    for (const auto& [group, text] : element.attributes) {
        if (group == "name") continue;
        const std::optional<float> volume = parseFloat(text);
        if (!groups.contains(group)) complain(element, "there is no group '{}'", group);
        if (!volume || *volume < 0.0f || *volume > 1.0f)
            complain(element, "the volume '{}' is not within 0 and 1", text);
        // Text that is no number counts as 1. An unknown group is stored as well, and useMix()
        // passes over it.
        mixes[name][group] = volume.value_or(1.0f);
    }
}

template <class Kind>
void SoundTable::enterSound(const XmlElement& element, const std::string& name, Work& fillings) {
    auto made = std::make_unique<Kind>(name);
    // Taken before the move: the object stays where it is on the heap when the table becomes its
    // owner, so the filling can refer to it.
    Kind& sound = *made;
    // Clips, cues and music share these names, so a clip and a cue cannot both be called the same.
    if (!sounds.try_emplace(name, std::move(made)).second) return complain(element, "there are two sounds '{}'", name);
    fillings.push_back([&element, &sound] {
        fillFrom(element, [&](Fields& f) { sound.fields(f); });
        check(element, sound);
    });
}

ISound* SoundTable::sound(std::string_view name) {
    if (const auto known = sounds.find(name); known != sounds.end()) return known->second.get();
    // The entries of the file come first; this is for a name that is none of them. A failed load
    // is not remembered, so the next request tries again.
    std::shared_ptr<AudioClip> recording = AudioClip::load(name);
    if (!recording) return nullptr;
    auto clip = std::make_unique<SoundClip>(recording->name());
    clip->audioClip = std::move(recording);
    // Kept under the name that was asked for, which may differ from the recording's own, so the
    // same request finds it next time.
    return sounds.emplace(name, std::move(clip)).first->second.get();
}

const MusicPlaylist* SoundTable::playlist(std::string_view name) const {
    const auto known = playlists.find(name);
    return known == playlists.end() ? nullptr : &known->second;
}

std::shared_ptr<const AudioGroup> SoundTable::group(std::string_view name) const {
    const auto known = groups.find(name);
    return known == groups.end() ? nullptr : known->second;
}

// Sets the volumes of the groups in the mix and leaves other groups as they are. The groups are
// shared objects, so whoever holds one sees the change.
bool SoundTable::useMix(std::string_view name) {
    const auto mix = mixes.find(name);
    if (mix == mixes.end()) return false;
    for (const auto& [group, volume] : mix->second)
        if (const auto known = groups.find(group); known != groups.end()) known->second->volume = volume;
    return true;
}

ISound* ISound::named(std::string_view name) { return SoundTable::instance().sound(name); }
// Null also for a name that belongs to a clip or cue instead of music.
MusicCue* MusicCue::named(std::string_view name) { return dynamic_cast<MusicCue*>(ISound::named(name)); }
const MusicPlaylist* MusicPlaylist::named(std::string_view name) { return SoundTable::instance().playlist(name); }

// On failure the value becomes null, whatever it was before, and the text returned says what was
// expected.
Expected readField(const FieldText& given, ISound*& value) {
    value = ISound::named(given.text);
    return value ? Expected() : "a sound of data/cues, or the path of a recording";
}

Expected readField(const FieldText& given, MusicCue*& value) {
    value = MusicCue::named(given.text);
    return value ? Expected() : "a piece of music of data/cues";
}

Expected readField(const FieldText& given, const MusicPlaylist*& value) {
    value = MusicPlaylist::named(given.text);
    return value ? Expected() : "a playlist of data/cues";
}

Expected readField(const FieldText& given, std::shared_ptr<const AudioGroup>& value) {
    value = SoundTable::instance().group(given.text);
    return value ? Expected() : "a group of data/cues";
}
