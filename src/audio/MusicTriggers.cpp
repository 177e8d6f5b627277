/*
 * Passes what a trigger is set up with to the one music player, and does nothing if there is none.
 * Stopping acts on whatever music plays, not only on what the trigger began.
 */
#include "audio/MusicTriggers.h"

#include <array>

void MusicCueTrigger::PlayInternal() {
    if (MusicPlayer* player = MusicPlayer::Instance())
        player->Play(music, fadeInTime, fadeOutTime, crossfade, playBehaviour);
}

void MusicCueTrigger::Stop() {
    if (MusicPlayer* player = MusicPlayer::Instance()) player->StopPlayback(fadeOutTime);
}

auto enumNames(PlayBehaviour) {
    return std::array<std::string_view, 3>{"AddToPlaylistStart", "AddToPlaylistEnd", "ReplacePlaylist"};
}

void MusicCueTrigger::fields(Fields& f) {
    SoundTrigger::fields(f);
    f("music", music);
    f("fadeInTime", fadeInTime);
    f("fadeOutTime", fadeOutTime);
    f("crossfade", crossfade);
    f("playBehaviour", playBehaviour);
}

void MusicPlaylistTrigger::PlayInternal() {
    // The playlist is checked here because it is passed by reference; the player works on a copy,
    // so the shared one keeps its state.
    if (MusicPlayer* player = MusicPlayer::Instance(); player && playlist)
        player->Play(*playlist, fadeInTime, fadeOutTime, crossfade);
}

void MusicPlaylistTrigger::Stop() {
    if (MusicPlayer* player = MusicPlayer::Instance(); player && playlist)
        player->StopPlayback(playlist->fadeOutTime);
}

void MusicPlaylistTrigger::fields(Fields& f) {
    SoundTrigger::fields(f);
    f("playlist", playlist);
    f("fadeInTime", fadeInTime);
    f("fadeOutTime", fadeOutTime);
    f("crossfade", crossfade);
}
