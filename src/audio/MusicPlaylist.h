// Pieces of music, and how they follow each other.
#pragma once

#include <vector>

#include "audio/SoundClip.h"

class MusicCue : public SoundClip {
public:
    using SoundClip::SoundClip;
    static MusicCue* named(std::string_view name);  // none if there is no such

    float volume = 1.0f;
    std::shared_ptr<const AudioGroup> audioMixerGroup;
    int firstPlaySampleCountStartPoint = 0;
    std::vector<int> possibleSampleCountStartPoints;  // of every later play, by chance
    int PlayCount = 0;

    void fields(Fields& f);
};

enum class PlayOrder { Sequential, Shuffled };
enum class LoopType { None, LoopCue, LoopPlaylist };
enum class TransitionType { NewClipFromBeginning, SynchroniseClips };  // the latter goes on where the last piece was

struct MusicPlaylist {
    static const MusicPlaylist* named(std::string_view name);  // none if there is no such

    float fadeInTime = 3.0f;
    float fadeOutTime = 3.0f;  // so long before a piece ends, the next one begins
    bool crossfade = true;     // false: it waits until the last one has faded out
    PlayOrder playOrder = PlayOrder::Sequential;
    LoopType loopType = LoopType::None;
    TransitionType transitionType = TransitionType::NewClipFromBeginning;
    std::vector<MusicCue*> tracks;

    int CurrentTrackIndex = -1;  // its place in the playing order; -1: before the first

    void ResetState();
    MusicCue* GetClip(int index);  // -1: the next one; none at the end
    bool ContainsSameTracks(const MusicPlaylist& other) const;
    void addFirst(MusicCue& track);
    void addLast(MusicCue& track);

    void fields(Fields& f);

private:
    std::vector<size_t> order;  // of a shuffled one
};

// Fields that name them.
Expected readField(const FieldText& given, MusicCue*& value);
Expected readField(const FieldText& given, const MusicPlaylist*& value);
