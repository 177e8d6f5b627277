#include "audio/MusicTriggers.h"

#include <array>

void MusicCueTrigger::PlayInternal() {
    if (player) player->Play(music, fadeInTime, fadeOutTime, crossfade, playBehaviour);
}

void MusicCueTrigger::Stop() {
    if (player) player->StopPlayback(fadeOutTime);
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
    if (player && playlist) player->Play(*playlist, fadeInTime, fadeOutTime, crossfade);
}

void MusicPlaylistTrigger::Stop() {
    if (player && playlist) player->StopPlayback(playlist->fadeOutTime);
}

void MusicPlaylistTrigger::fields(Fields& f) {
    SoundTrigger::fields(f);
    f("playlist", playlist);
    f("fadeInTime", fadeInTime);
    f("fadeOutTime", fadeOutTime);
    f("crossfade", crossfade);
}
