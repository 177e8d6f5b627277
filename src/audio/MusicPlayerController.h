// Stops the music or changes the piece when its object starts, or when it goes.
#pragma once

#include "audio/MusicPlayer.h"

// enumNames lists the same names in the same order, so the two must change together.
enum class MusicPlayerChange { None, StopPlayback, PlayNextTrack, PlayPreviousTrack };

class MusicPlayerController : public Component {
public:
    void HandleChange(MusicPlayerChange change);
    void StopPlayback() { HandleChange(MusicPlayerChange::StopPlayback); }
    void PlayNextTrack() { HandleChange(MusicPlayerChange::PlayNextTrack); }
    void PlayPreviousTrack() { HandleChange(MusicPlayerChange::PlayPreviousTrack); }

    void onStart() override;
    // Relies on the player found by onStart; if the object goes before that, nothing happens.
    void onDestroy() override { HandleChange(changeOnDestroy); }
    void fields(Fields& f) override;

private:
    MusicPlayerChange changeOnStart = MusicPlayerChange::None, changeOnDestroy = MusicPlayerChange::None;
    // Only for StopPlayback; a change of piece fades as the playlist says.
    float fadeOutTime = 0.0f;
    Ref<MusicPlayer> player;
};
