/*
 * Turns a chosen change into a call on the music player, either on request or when the object
 * starts or goes. The player is looked up once, in onStart; without one, changes are ignored.
 */
#include "audio/MusicPlayerController.h"

#include <array>

void MusicPlayerController::HandleChange(MusicPlayerChange change) {
    if (!player) return;
    switch (change) {
        case MusicPlayerChange::None: break;
        case MusicPlayerChange::StopPlayback: player->StopPlayback(fadeOutTime); break;
        case MusicPlayerChange::PlayNextTrack: player->PlayNextTrack(); break;
        case MusicPlayerChange::PlayPreviousTrack: player->PlayPreviousTrack(); break;
    }
}

void MusicPlayerController::onStart() {
    player = MusicPlayer::Instance();
    HandleChange(changeOnStart);
}

auto enumNames(MusicPlayerChange) {
    // In the order of the enumerators, as are the cases above.
    return std::array<std::string_view, 4>{"None", "StopPlayback", "PlayNextTrack", "PlayPreviousTrack"};
}

void MusicPlayerController::fields(Fields& f) {
    f("changeOnStart", changeOnStart);
    f("changeOnDestroy", changeOnDestroy);
    f("fadeOutTime", fadeOutTime);
}
