// Triggers that give the music player something to do.
#pragma once

#include "audio/MusicPlayer.h"
#include "audio/SoundTrigger.h"

class MusicCueTrigger : public SoundTrigger {
public:
    void Stop() override;
    void fields(Fields& f) override;

protected:
    Component* findRunner() override { return MusicPlayer::Instance(); }
    void PlayInternal() override;

private:
    MusicCue* music = nullptr;
    float fadeInTime = 0.0f, fadeOutTime = 0.0f;  // the latter of what plays before, and when it is stopped
    bool crossfade = false;
    PlayBehaviour playBehaviour = PlayBehaviour::ReplacePlaylist;
};

class MusicPlaylistTrigger : public SoundTrigger {
public:
    void Stop() override;  // fades out as the playlist says
    void fields(Fields& f) override;

protected:
    Component* findRunner() override { return MusicPlayer::Instance(); }
    void PlayInternal() override;

private:
    const MusicPlaylist* playlist = nullptr;
    float fadeInTime = 0.0f, fadeOutTime = 0.0f;  // of the first piece, and of what plays before
    bool crossfade = false;
};
