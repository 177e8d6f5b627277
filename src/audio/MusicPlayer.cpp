/*
 * Moves from piece to piece by swapping two sources: setUpNextTrack loads the next piece into the
 * one that is not current, and startCrossfade then fades the old one out and the new one in. Once
 * the new piece has begun, endTrack counts down to its end and asks the playlist for the next,
 * which closes the circle. The routines are kept by reference, and all are stopped before others
 * take over the same sources.
 */
#include "audio/MusicPlayer.h"

#include <cmath>

#include "audio/AudioUtils.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"

MusicPlayer* MusicPlayer::Instance() {
    if (!instance) instance = Scene::find<MusicPlayer>();
    return instance.get();
}

void MusicPlayer::onCreate() {
    if (const MusicPlayer* first = Instance(); first && first != this) return object().destroy();
    instance = this;
    // For a list that grows from single added cues; replacing the playlist overwrites these
    // settings.
    playlist.fadeInTime = playlist.fadeOutTime = 0.0f;
    playlist.loopType = LoopType::LoopPlaylist;
}

bool MusicPlayer::Play(MusicCue* cue, float fadeInTime, float fadeOutTime, bool crossfade, PlayBehaviour behaviour) {
    if (!cue) return false;
    if (behaviour == PlayBehaviour::AddToPlaylistStart) playlist.addFirst(*cue);
    if (behaviour == PlayBehaviour::AddToPlaylistEnd) playlist.addLast(*cue);
    if (behaviour == PlayBehaviour::ReplacePlaylist) {
        playlist = {};
        playlist.fadeInTime = fadeInTime;
        playlist.fadeOutTime = fadeOutTime;
        playlist.crossfade = crossfade;
        playlist.loopType = cue->loop ? LoopType::LoopCue : LoopType::None;
        playlist.addLast(*cue);
    }
    // A piece that is already playing goes on instead of starting again, unless it is being faded
    // out by StopPlayback.
    if (IsPlaying() && !stopping.isRunning() && current->clip() == cue->audioClip) {
        if (behaviour == PlayBehaviour::ReplacePlaylist) {
            playlist.CurrentTrackIndex = 0;  // or it would come once more
            current->looping = cue->loop;
        }
        return true;
    }
    if (!setUpNextTrack(-1, false)) return false;
    startCrossfade(fadeInTime, fadeOutTime, crossfade);
    return true;
}

bool MusicPlayer::Play(const MusicPlaylist& given, float fadeInTime, float fadeOutTime, bool crossfade) {
    playlist = given;
    // Has to come before the first GetClip, which looks up the shuffled order that is made here.
    playlist.ResetState();
    if (!setUpNextTrack(-1, true)) return false;
    startCrossfade(fadeInTime, fadeOutTime, crossfade);
    return true;
}

bool MusicPlayer::PlayTrack(int index) {
    // An index past the end is refused before GetClip would store it as the current one.
    if (index >= std::ssize(playlist.tracks) || !setUpNextTrack(index, false)) return false;
    startCrossfade(playlist.fadeInTime, playlist.fadeOutTime, playlist.crossfade);
    return true;
}

bool MusicPlayer::setUpNextTrack(int index, bool isNewPlaylist) {
    MusicCue* track = playlist.GetClip(index);
    if (!track) return false;  // what plays goes on to its end

    if (!current) current = createSource();
    if (!previous) previous = createSource();
    // Read before the swap, while current is still the piece that is being left.
    const double positionBefore = current->position();
    std::swap(current, previous);

    // After the swap this is the older source, which may still be fading out; it is cut off here.
    // The volume set below is the one that FadeIn later reads as its target.
    current->stop();
    current->setClip(track->audioClip);
    current->volume = track->volume;
    current->group = track->audioMixerGroup;
    current->looping = playlist.loopType == LoopType::LoopCue;
    if (track->audioClip) current->setPosition(startOf(*track, isNewPlaylist, positionBefore));
    // Counted after startOf, which takes a count of 0 to mean the first play. The cue is shared,
    // so plays from other lists count too.
    ++track->PlayCount;
    return true;
}

double MusicPlayer::startOf(const MusicCue& track, bool isNewPlaylist, double positionBefore) const {
    const AudioClip& clip = *track.audioClip;
    // At 130 seconds into the old piece, a new one of 60 seconds starts at 10.
    if (!isNewPlaylist && playlist.transitionType == TransitionType::SynchroniseClips)
        return std::fmod(positionBefore, clip.seconds());  // a shorter piece has gone round meanwhile
    int sample = track.firstPlaySampleCountStartPoint;
    if (track.PlayCount > 0) {
        const Random::ForLooks forLooks;
        const std::vector<int>& starts = track.possibleSampleCountStartPoints;
        sample = starts.empty() ? 0 : starts[static_cast<size_t>(Random::below(static_cast<int>(starts.size())))];
    }
    // Sample 88200 at 44100 samples per second is a start at 2 seconds.
    return static_cast<double>(sample) / clip.samplesPerSecond();
}

void MusicPlayer::startCrossfade(float fadeInTime, float fadeOutTime, bool crossfade) {
    // The sources have changed roles by now, and a fade left running would work against the new
    // ones.
    stopFading();
    fadingOver = startRoutine(*this, fadeOver(fadeInTime, fadeOutTime, crossfade));
}

Routine MusicPlayer::fadeOver(float fadeInTime, float fadeOutTime, bool crossfade) {
    fadingOut = startRoutine(*this, AudioUtils::FadeOut(previous, fadeOutTime));
    // Holds back the new piece until the old one is silent; with a fade time of 0 there is nothing
    // to wait for.
    if (!crossfade && fadeOutTime > 0.0f) co_await finished(fadingOut);
    fadingIn = startRoutine(*this, AudioUtils::FadeIn(current, fadeInTime));
    if (playlist.loopType == LoopType::LoopCue || !current->clip()) co_return;
    // Takes the playlist's fade time, not the one given, because the next change of piece will use
    // that: 180 seconds long, begun at 10 and with a fade of 3, it leaves 167.
    const double secondsLeft = current->clip()->seconds() - current->position() - playlist.fadeOutTime;
    endingTrack = startRoutine(*this, endTrack(static_cast<float>(secondsLeft)));
}

Routine MusicPlayer::endTrack(float secondsLeft) {
    do {
        // Time counts only while the piece is heard, so a pause puts off the next one. A piece
        // that stops early, without being paused, ends the wait.
        if (IsPlaying()) secondsLeft -= Time::unscaledDelta();
        co_await nextFrame();  // also for the shortest piece, or a list of such would never come to an end
    } while (secondsLeft > 0.0f && (IsPlaying() || current->isPaused()));
    // Must stay the last step, since it leads to stopFading, which stops this very routine. At the
    // end of a list that doesn't loop, it changes nothing and the piece plays out.
    PlayTrack(-1);
}

void MusicPlayer::StopPlayback(float fadeOutTime) {
    // Also ends the countdown of endTrack, or the next piece would begin after the stop.
    stopFading();
    stopping = startRoutine(*this, AudioUtils::FadeOut(current, fadeOutTime));
    fadingOut = startRoutine(*this, AudioUtils::FadeOut(previous, fadeOutTime));  // it may still be heard
}

void MusicPlayer::stopFading() {
    // Volumes stay where the fades left them, so a following fade out starts from there without a
    // jump.
    for (RoutineRef* routine : {&fadingOver, &fadingIn, &fadingOut, &endingTrack, &stopping}) routine->stop();
}

void MusicPlayer::SetMusicEnabled(bool enabled) {
    isMusicEnabled = enabled;
    for (AudioSource* source : {current.get(), previous.get()})
        if (source) source->muted = !enabled;
}

void MusicPlayer::PauseMusic(bool paused) {
    for (AudioSource* source : {current.get(), previous.get()})
        if (source) paused ? source->pause() : source->resume();
}

void MusicPlayer::SetCurrentPlaybackTime(float seconds) {
    if (current) current->setPosition(seconds);
}

AudioSource& MusicPlayer::createSource() {
    AudioSource& source = SceneObject::create("MusicPlayerSource", &object()).add<AudioSource>();
    // Sources are made only when first needed, which may be after the music was switched off.
    source.muted = !isMusicEnabled;
    return source;
}
