/*
 * Picks elements of a cue and passes the request on to their sounds, which may be clips or further
 * cues. Play() is the way in from outside and sets up the fades; PlayInternal() also serves cues
 * inside cues, whose plays become children of the outer context. Repeat time and throttle decide
 * first, then playbackType chooses, and playElement adds delay and properties. A continuous cue
 * leaves routines behind that play its elements again.
 */
#include "audio/SoundCue.h"

#include <algorithm>
#include <array>
#include <numeric>

#include "audio/SoundClip.h"
#include "audio/Within.h"
#include "engine/log/Log.h"
#include "engine/time/Time.h"

namespace {

float nextDelay(const SoundCueElement& element) {
    const Random::ForLooks forLooks;
    return element.delay.GetRandomValue();
}

}  // namespace

std::shared_ptr<SoundPlaybackContext> SoundCue::Play(IAudioSourceProvider* provider, Vec3 position) {
    Context play;
    PlayInternal({.provider = provider, .position = position}, play);
    if (play) play->Initialise(soundProperties);
    return play;
}

void SoundCue::PlayInternal(const Request& request, Context& play) {
    const Random::ForLooks forLooks;
    const double now = Time::real();
    if (now < lastPlayTime) ResetState();  // the clock began anew, with another engine
    // makeRoom() comes last because it may stop the oldest play, which a request that is too early
    // must not do. With a minRepeatTime of 0.1 and a play at 5.0, one at 5.05 is dropped.
    if (now < lastPlayTime + soundProperties.minRepeatTime || !makeRoom()) return;
    if (elements.empty()) return logWarning("No elements to play ({})", name());

    auto own = std::make_shared<SoundPlaybackContext>(request.provider);
    switch (playbackType) {
        case PlaybackType::Random: playRandom(request, own); break;
        case PlaybackType::Sequential:
        case PlaybackType::SequentialRepeatLast: playNext(request, own); break;
        case PlaybackType::PlayAll:
            for (size_t index = 0; index < elements.size(); ++index) playElement(index, request, own);
    }
    if (soundProperties.throttle > 0) playing.push_back(own);
    if (play)
        play->AddChildContext(std::move(own));
    else
        play = std::move(own);
    // Set after the choice, since playNext measures the silence since the play before.
    lastPlayTime = now;
}

bool SoundCue::makeRoom() {
    const auto isFull = [&] { return std::ssize(playing) >= soundProperties.throttle; };
    if (soundProperties.throttle <= 0 || !isFull()) return true;
    // Finished plays are cleared out when the list is full, not on every play.
    std::erase_if(playing, [](const Context& play) { return !play->IsPlaying(); });
    if (!isFull()) return true;
    if (soundProperties.throttleType == ThrottleType::DoNotPlay) return false;
    // The oldest may still fade out, so for a while more can be heard than throttle allows.
    playing.front()->StopPlayback();
    playing.pop_front();
    return true;
}

void SoundCue::playRandom(const Request& request, Context& play) {
    std::vector<size_t> candidates(elements.size());
    std::iota(candidates.begin(), candidates.end(), 0);
    std::erase_if(candidates, [&](size_t index) { return std::ranges::count(recentPicks, index) > 0; });
    // When the history rules out every element it is forgotten, and even the last pick may come
    // again.
    if (candidates.empty()) {
        recentPicks.clear();
        candidates.resize(elements.size());
        std::iota(candidates.begin(), candidates.end(), 0);
    }

    int total = 0;
    for (const size_t index : candidates) total += elements[index].weighting;
    // Without any weight the search below would find no element to point to.
    if (total <= 0) {
        logWarning("Total weight of all SoundCue elements is 0 ({})", name());
        return playElement(static_cast<size_t>(Random::below(static_cast<int>(elements.size()))), request, play);
    }
    // Takes off one weight after another until left falls below 0. With weights 1 and 3 the total
    // is 4: a left of 0 picks the first, 1 to 3 the second. An element of weight 0 is passed over.
    int left = Random::below(total);
    const size_t pick =
        *std::ranges::find_if(candidates, [&](size_t index) { return (left -= elements[index].weighting) < 0; });
    recentPicks.push_back(pick);
    if (std::ssize(recentPicks) > randomHistoryLength) recentPicks.erase(recentPicks.begin());
    playElement(pick, request, play);
}

void SoundCue::playNext(const Request& request, Context& play) {
    const auto count = static_cast<int>(elements.size());
    // After ResetState() lastPlayTime is the lowest double, so the silence counts as long enough.
    // Without a reset delay, three elements run 0, 1, 2 and then 0 again, or stay at 2 with
    // SequentialRepeatLast.
    if (sequenceResetDelay > 0.0f && Time::real() - lastPlayTime > sequenceResetDelay)
        lastPlayedIndex = 0;
    else if (++lastPlayedIndex >= count)
        lastPlayedIndex = playbackType == PlaybackType::SequentialRepeatLast ? count - 1 : 0;
    playElement(static_cast<size_t>(lastPlayedIndex), request, play);
}

void SoundCue::playElement(size_t index, const Request& request, Context& play) {
    const SoundCueElement& element = elements[index];
    // A chance of 0 is tested by itself, because a draw of exactly 0 would get past the
    // comparison.
    if (!element.sound || element.chanceToPlay == 0.0f || element.chanceToPlay < Random::uniform()) return;

    Request inner = request;
    // Delays add up through nested cues: 0.5 from outside and 1 here start the sound after 1.5
    // seconds.
    inner.delaySeconds += element.delay.GetRandomValue();
    inner.properties.reset();
    if (!element.ignoreParentProperties) {
        inner.properties = soundProperties.handedDown();
        if (request.properties) inner.properties->InheritProperties(*request.properties);
    }
    element.sound->PlayInternal(inner, play);
    if (IsLoopOrContinuous() && !element.sound->IsLoopOrContinuous() && request.provider)
        play->AddRetriggerRoutine(startRoutine(*request.provider, retrigger(element, inner, play)));
}

// The arguments are taken by value because the coroutine lives on after playElement has returned
// and its references have ended.
Routine SoundCue::retrigger(SoundCueElement element, Request request, Context play) {
    if (request.delaySeconds > 0.0f) co_await realSeconds(request.delaySeconds);
    request.delaySeconds = 0.0f;
    const auto* clip = dynamic_cast<SoundClip*>(element.sound);
    const float length = clip && clip->audioClip ? static_cast<float>(clip->audioClip->seconds()) : 0.0f;
    while (true) {
        // Counted from the start of the last play: a clip of 2 seconds with a delay of 1 begins
        // again after 3.
        co_await realSeconds(length + nextDelay(element));
        element.sound->PlayInternal(request, play);
    }
}

bool SoundCue::IsLoopOrContinuous() const {
    return playbackType == PlaybackType::PlayAll && playbackMode == PlaybackMode::Continuous;
}

void SoundCue::Load() {
    for (const SoundCueElement& element : elements)
        if (element.sound) element.sound->Load();
}

void SoundCue::Unload() {
    for (const SoundCueElement& element : elements)
        if (element.sound) element.sound->Unload();
}

auto enumNames(PlaybackType) {
    return std::array<std::string_view, 4>{"Random", "Sequential", "SequentialRepeatLast", "PlayAll"};
}
auto enumNames(PlaybackMode) { return std::array<std::string_view, 2>{"Step", "Continuous"}; }

void SoundCue::fields(Fields& f) {
    soundProperties.fields(f);
    f("playbackType", playbackType);
    f("playbackMode", playbackMode);
    readWithin(f, "randomHistoryLength", randomHistoryLength, 0.0f, 1000.0f);
    f("sequenceResetDelay", sequenceResetDelay);
    f("element", elements);
}

void SoundCueElement::fields(Fields& f) {
    f("sound", sound);
    // The draw in playRandom relies on no weight being negative.
    readWithin(f, "weighting", weighting, 0.0f, 1000.0f);
    readWithin(f, "chanceToPlay", chanceToPlay, 0.0f, 1.0f);
    f("ignoreParentProperties", ignoreParentProperties);
    readWithin(f, "delay", delay, 0.0f, 3600.0f);
}
