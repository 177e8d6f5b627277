/*
 * Decides which piece comes next. CurrentTrackIndex counts places in the playing order, which for
 * a shuffled list are translated through order into places in tracks; so whatever changes tracks
 * has to keep order in step.
 */
#include "audio/MusicPlaylist.h"

#include <algorithm>
#include <array>
#include <numeric>

#include "audio/Within.h"
#include "engine/math/Random.h"

void MusicPlaylist::ResetState() {
    CurrentTrackIndex = -1;
    order.resize(tracks.size());
    std::iota(order.begin(), order.end(), 0);
    if (playOrder != PlayOrder::Shuffled) return;
    const Random::ForLooks forLooks;
    Random::shuffle(order);
}

MusicCue* MusicPlaylist::GetClip(int index) {
    const auto count = static_cast<int>(tracks.size());
    if (index < -1 || count == 0) return nullptr;
    if (index == -1) {
        // A looped cue stays where it is, and others go one on; in a looped list of 3, (2 + 1) % 3
        // leads from the last back to 0.
        index = CurrentTrackIndex + (loopType == LoopType::LoopCue ? 0 : 1);
        if (loopType == LoopType::LoopPlaylist) index %= count;
        // A looped cue that has not begun yet is still at -1, and starts with the first.
        index = std::max(index, 0);
    }
    CurrentTrackIndex = index;
    if (index >= count) return nullptr;
    const auto place = static_cast<size_t>(index);
    return tracks[playOrder == PlayOrder::Shuffled ? order[place] : place];
}

bool MusicPlaylist::ContainsSameTracks(const MusicPlaylist& other) const {
    // The order of the tracks doesn't matter: A, B matches B, A.
    return tracks.size() == other.tracks.size() && std::ranges::all_of(other.tracks, [&](const MusicCue* track) {
               return std::ranges::find(tracks, track) != tracks.end();
           });
}

void MusicPlaylist::addFirst(MusicCue& track) {
    tracks.insert(tracks.begin(), &track);
    // Each track moves up by one, so an order of 1, 0 becomes 2, 1 and, with the new one in front,
    // 0, 2, 1.
    for (size_t& place : order) ++place;
    order.insert(order.begin(), 0);
}

void MusicPlaylist::addLast(MusicCue& track) {
    // Before the track is added, the size is just the place that it will get.
    order.push_back(tracks.size());
    tracks.push_back(&track);
}

auto enumNames(PlayOrder) { return std::array<std::string_view, 2>{"Sequential", "Shuffled"}; }
auto enumNames(LoopType) { return std::array<std::string_view, 3>{"None", "LoopCue", "LoopPlaylist"}; }
auto enumNames(TransitionType) { return std::array<std::string_view, 2>{"NewClipFromBeginning", "SynchroniseClips"}; }

void MusicPlaylist::fields(Fields& f) {
    readWithin(f, "fadeInTime", fadeInTime, 0.0f, 60.0f);
    readWithin(f, "fadeOutTime", fadeOutTime, 0.0f, 60.0f);
    f("crossfade", crossfade);
    f("playOrder", playOrder);
    f("loopType", loopType);
    f("transitionType", transitionType);
    f("tracks", tracks);
}

void MusicCue::fields(Fields& f) {
    SoundClip::fields(f);
    readWithin(f, "volume", volume, 0.0f, 1.0f);
    f("mixerGroup", audioMixerGroup);
    f("firstStart", firstPlaySampleCountStartPoint);
    f("laterStarts", possibleSampleCountStartPoints);
}
