// Plays music on two sources of its own, so that one piece can fade out while the next fades in. There is one player,
// and the first one stays.
#pragma once

#include "audio/MusicPlaylist.h"
#include "engine/routines/Routine.h"

enum class PlayBehaviour { AddToPlaylistStart, AddToPlaylistEnd, ReplacePlaylist };

class MusicPlayer : public Component {
public:
    static MusicPlayer* Instance();  // none without one in the scene

    // All of these tell whether music plays after them. Without crossfade, the new piece begins when the old has faded
    // out.
    bool Play(MusicCue* cue, float fadeInTime, float fadeOutTime, bool crossfade, PlayBehaviour behaviour);
    bool Play(const MusicPlaylist& given, float fadeInTime, float fadeOutTime, bool crossfade);
    bool PlayTrack(int index);  // by its place in the playing order
    bool PlayNextTrack() { return PlayTrack(playlist.CurrentTrackIndex + 1); }
    bool PlayPreviousTrack() { return PlayTrack(playlist.CurrentTrackIndex - 1); }
    void StopPlayback(float fadeOutTime);

    void SetMusicEnabled(bool enabled);  // false: it goes on in silence
    void PauseMusic(bool paused);
    void SetCurrentPlaybackTime(float seconds);

    bool IsPlaying() const { return current && current->isPlaying(); }
    AudioSource* CurrentMusicSource() const { return current.get(); }  // none before the first piece
    bool IsPlayingSameTracks(const MusicPlaylist& other) const { return playlist.ContainsSameTracks(other); }
    bool IsCurrentlyPlayingClip(const AudioClip& clip) const { return current && current->clip().get() == &clip; }

    void onCreate() override;

private:
    bool setUpNextTrack(int index, bool isNewPlaylist);
    double startOf(const MusicCue& track, bool isNewPlaylist, double positionBefore) const;  // in seconds
    void startCrossfade(float fadeInTime, float fadeOutTime, bool crossfade);
    Routine fadeOver(float fadeInTime, float fadeOutTime, bool crossfade);
    Routine endTrack(float secondsLeft);
    void stopFading();
    AudioSource& createSource();

    inline static Ref<MusicPlayer> instance;

    MusicPlaylist playlist;
    Ref<AudioSource> current, previous;
    RoutineRef fadingOver, fadingIn, fadingOut, endingTrack;
    RoutineRef stopping;  // the current piece
    bool isMusicEnabled = true;
};
