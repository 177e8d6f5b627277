/*
 * Moves clips through time and gives them voices to be heard with. Whatever gives a source
 * something to do enlists it among the busy ones, and the frame's step goes through that list: it
 * advances the positions, works out what distance and direction do to the sound, and starts or
 * adjusts voices to match. Positions don't depend on voices, so a source without one still ends on
 * time. Calls owed for finished sounds are gathered on the way and made after the speakers' own
 * step.
 */
#include "engine/audio/AudioSource.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/audio/AudioListener.h"
#include "engine/audio/Speakers.h"
#include "engine/time/Time.h"

namespace {

constexpr float unitsPerMetre = 40.0f;  // things fall with 390 units/s²
constexpr float speedOfSound = 343.0f * unitsPerMetre;

std::vector<AudioSource*> busySources;

}  // namespace

void AudioSource::fields(Fields& f) {
    f("clip", held.clip);
    f("volume", volume);
    f("pitch", pitch);
    f("pan", pan);
    f("muted", muted);
    f("looping", looping);
    f("priority", priority);
    f("spatialBlend", spatialBlend);
    f("minDistance", minDistance);
    f("maxDistance", maxDistance);
    f("rolloff", rolloff);
    f("dopplerLevel", dopplerLevel);
    f("spread", spread);
}

void AudioSource::setClip(std::shared_ptr<AudioClip> clip) {
    if (clip == held.clip) return;
    silence(held);
    // A fresh playback also forgets the old position and delay; one-shots go on.
    state = State::Stopped;
    held = {.clip = std::move(clip)};
}

void AudioSource::play(float delaySeconds) {
    if (!held.clip) return;
    // Only a stopped source keeps the position it was wound to; one that plays or is paused starts
    // over.
    const double from = state == State::Stopped ? held.position : 0.0;
    silence(held);
    held.clip->loadData();
    held.position = from;
    held.delay = delaySeconds;
    held.isNew = true;
    state = State::Playing;
    beBusy();
}

void AudioSource::stop() {
    silence(held);
    held.position = 0.0;
    state = State::Stopped;
    for (Playback& oneShot : oneShots) silence(oneShot);
    oneShots.clear();
}

void AudioSource::pause() {
    if (state != State::Playing) return;
    silence(held);
    state = State::Paused;
}

void AudioSource::resume() {
    if (state != State::Paused) return;
    held.isNew = true;
    state = State::Playing;
    beBusy();
}

bool AudioSource::isPlaying() const { return state == State::Playing || !oneShots.empty(); }

void AudioSource::setPosition(double seconds) {
    if (!held.clip) return;
    // The voice can't be moved, so it is given up, and the next step of a playing source starts
    // another at the new position.
    silence(held);
    held.position = std::clamp(seconds, 0.0, held.clip->seconds());
    held.isNew = true;
}

void AudioSource::playOneShot(std::shared_ptr<AudioClip> clip, float loudness) {
    if (!clip) return;
    clip->loadData();
    oneShots.push_back({.clip = std::move(clip), .loudness = loudness});
    beBusy();
}

void AudioSource::whenDone(Component& owner, std::function<void()> call) {
    done = {owner, std::move(call)};
    beBusy();
}

AudioSource::~AudioSource() {
    stop();  // one that played while it was hidden never was disabled
    std::erase(busySources, this);
}

void AudioSource::beBusy() {
    // The flag mirrors membership in the list, so a source is stepped once per frame however often
    // it is enlisted.
    if (!std::exchange(isBusy, true)) busySources.push_back(this);
}

void Audio::step() {
    const float seconds = Time::unscaledDelta();
    std::vector<AudioSource::DoneCall> calls;
    for (AudioSource* source : busySources) source->step(seconds, calls);
    // Removed in a pass of its own, since the loop above must not change the list it walks.
    std::erase_if(busySources, [](const AudioSource* source) { return !source->isBusy; });
    Speakers::step(seconds);

    // Last, since they may start, stop or destroy anything.
    for (const AudioSource::DoneCall& done : calls)
        if (done.owner) done.call();
}

void AudioSource::step(float seconds, std::vector<DoneCall>& calls) {
    if (state == State::Playing && !advance(held, seconds, looping)) {
        state = State::Stopped;
        held.position = 0.0;
    }
    std::erase_if(oneShots, [&](Playback& oneShot) { return !advance(oneShot, seconds, false); });

    const Way way = wayToListener(seconds);
    if (state == State::Playing) sound(held, volume, looping, way);
    for (Playback& oneShot : oneShots) sound(oneShot, oneShot.loudness, false, way);

    // Taken out before it is made, so that the call itself can ask for another one. A pause holds
    // it back.
    if (done.call && !isPlaying() && !isPaused()) calls.push_back(std::exchange(done, {}));
    isBusy = isPlaying() || done.call;
}

bool AudioSource::advance(Playback& playback, double seconds, bool loops) const {
    if (std::exchange(playback.isNew, false)) return true;
    if (playback.delay > 0.0) {
        playback.delay -= seconds;
        if (playback.delay > 0.0) return true;
        // What is left of the frame after the delay counts as played: with 0.05 s to wait and a
        // frame of 0.08 s, the clip moves on by 0.03 s times its pitch.
        seconds = -playback.delay;
    }
    const double length = playback.clip->seconds();
    playback.position += seconds * std::max(pitch, Speakers::lowestPitch);
    // Keeps what goes beyond the end: in a clip of 2 s, 2.1 becomes 0.1, so the loop doesn't
    // drift.
    if (loops) playback.position = std::fmod(playback.position, length);
    return playback.position < length;  // its voice rings out by itself: the speakers are a moment behind
}

AudioSource::Way AudioSource::wayToListener(float seconds) {
    if (spatialBlend <= 0.0f) return {.pan = pan};
    const AudioListener* listener = AudioListener::current();
    const Vec3 way = object().position() - (listener ? listener->object().position() : Vec3(0.0f));
    const Vec3 right = listener ? listener->object().right() : Vec3(1.0f, 0.0f, 0.0f);

    const float distance = glm::length(way);
    const float heard = std::clamp(distance, minDistance, std::max(minDistance, maxDistance));
    const float atMaximum = minDistance / std::max(maxDistance, minDistance);
    float share = 1.0f;
    // Both curves go from 1 at minDistance to 0 at maxDistance. With 1 and 500, a sound 10 units
    // away gets (0.1 - 0.002) / 0.998, about 0.098, when logarithmic, and 490 / 499, about 0.98,
    // when linear. Equal distances would divide by zero, hence the check.
    if (minDistance < maxDistance)
        share = rolloff == Rolloff::Linear ? (maxDistance - heard) / (maxDistance - minDistance)
                                           : (minDistance / heard - atMaximum) / (1.0f - atMaximum);

    // Positive while the two come closer. The first measurement has nothing to compare with and
    // counts as standing still.
    const float approach = lastDistance < 0.0f || seconds <= 0.0f ? 0.0f : (lastDistance - distance) / seconds;
    lastDistance = distance;
    // At 1372 units/s towards the listener the shift is 0.1 and the pitch 1 / 0.9, about 1.11. The
    // limits keep the pitch between two thirds and 2.
    const float shift = std::clamp(dopplerLevel * approach / speedOfSound, -0.5f, 0.5f);

    const float side = glm::dot(normalizedOrZero(way), right) * (1.0f - spread / 180.0f);
    return {.volume = std::lerp(1.0f, share, spatialBlend),
            .pan = std::lerp(pan, side, spatialBlend),
            .pitch = 1.0f / (1.0f - shift * spatialBlend)};
}

void AudioSource::sound(Playback& playback, float loudness, bool loops, const Way& way) const {
    if (playback.delay > 0.0) return;
    // Muting turns the voice down but keeps it, so the sound is in the right place when it comes
    // back.
    const float share = muted ? 0.0f : group ? group->volume : 1.0f;
    const Speakers::Tone tone{.volume = std::max(loudness * way.volume * share, 0.0f),
                              .pitch = std::max(pitch, Speakers::lowestPitch) * way.pitch,
                              .pan = std::clamp(way.pan, -1.0f, 1.0f),
                              .looping = loops};
    if (playback.voice != 0 && !Speakers::adjust(playback.voice, tone)) playback.voice = 0;
    // A loop that lost its voice to something more important comes back later; a short sound doesn't.
    if (playback.voice == 0 && playback.clip->isLoaded() && (std::exchange(playback.needsVoice, false) || loops))
        playback.voice = Speakers::start(*playback.clip, playback.position, tone, priority);
}

void AudioSource::silence(Playback& playback) {
    Speakers::stop(std::exchange(playback.voice, 0));
    // Lets the next step ask for a voice again, which a short sound may do just once.
    playback.needsVoice = true;
}
