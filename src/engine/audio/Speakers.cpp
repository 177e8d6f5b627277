/*
 * Plays clips through OpenAL, on the default device or into a file by way of a loopback device.
 * All state lies in one optional, which is empty while nothing is open. A voice plays either a
 * buffer that holds the whole clip or a queue of chunks read from its file, which each step
 * refills. Callers know a voice by number, not by slot, so a number from an earlier sound finds
 * nothing once the slot is used again. Stopped voices fade for a few steps before their slot is
 * free.
 */
#include "engine/audio/Speakers.h"

#include <AL/al.h>
#include <AL/alc.h>
#include <AL/alext.h>
#include <algorithm>
#include <array>
#include <cmath>
#include <fcntl.h>
#include <memory>
#include <optional>
#include <sndfile.h>
#include <span>
#include <unistd.h>
#include <utility>
#include <vector>

#include "engine/audio/ClipReader.h"
#include "engine/log/Log.h"

namespace {

constexpr size_t mostVoices = 64;
constexpr size_t chunkSamples = 4096;  // of one channel: a tenth of a second of music
// 24 chunks of 4096 samples last about 2.05 s at 48000 samples per second.
constexpr size_t chunksAhead = 24;     // so that music outlives a frame of two seconds
constexpr int chunksAtOnce = 2;        // a frame reads no more, to stay short
constexpr int stepsToFade = 3;         // a voice turned down goes on for this long: cut off, it would click

// What a voice needs to play a recording from its file.
struct Stream {
    ClipReader reader;
    bool atEnd = false;
};

struct BusyVoice {
    ALuint source = 0;
    Speakers::Voice number = 0;  // 0: free
    int priority = 0;
    int stepsLeft = -1;  // of a voice that fades; else -1
    // Tells which voices must fall silent before a clip's buffer can be deleted.
    ALuint heldBuffer = 0;
    std::optional<Stream> stream;
    std::vector<ALuint> idleChunks;  // made when the voice plays its first stream, then kept
    // An empty list of idle chunks can't tell this, since all of them may be queued.
    bool hasChunks = false;
    Speakers::Tone tone;
};

// What would be heard, in a file. Its samples are floats, so that it shows how far a peak goes beyond full scale.
class Recording {
public:
    static constexpr int samplesPerSecond = 48000;

    static ALCdevice* openDevice() {
        // The loopback functions are an extension, so they are looked up at run time; without them
        // there is no device to record from.
        const auto open =
            reinterpret_cast<LPALCLOOPBACKOPENDEVICESOFT>(alcGetProcAddress(nullptr, "alcLoopbackOpenDeviceSOFT"));
        return open ? open(nullptr) : nullptr;
    }

    Recording(ALCdevice* device, const std::filesystem::path& file)
        : device(device),
          render(reinterpret_cast<LPALCRENDERSAMPLESSOFT>(alcGetProcAddress(device, "alcRenderSamplesSOFT"))) {
        SF_INFO info{.samplerate = samplesPerSecond, .channels = 2, .format = SF_FORMAT_WAV | SF_FORMAT_FLOAT};
        target.reset(sf_open(file.c_str(), SFM_WRITE, &info));
    }
    bool isOpen() const { return target && render; }

    void goOn(float seconds) {
        // The fraction of a sample is carried over, so that sound and frames don't drift apart:
        // 0.0167 s is 801.6 samples, of which 801 are rendered now and 0.6 are owed to the next
        // frame.
        owedSamples += static_cast<double>(seconds) * samplesPerSecond;
        const auto count = static_cast<ALCsizei>(owedSamples);
        owedSamples -= count;
        samples.resize(static_cast<size_t>(count) * 2);
        render(device, samples.data(), count);
        sf_writef_float(target.get(), samples.data(), count);
    }

private:
    ALCdevice* device;
    LPALCRENDERSAMPLESSOFT render;
    std::unique_ptr<SNDFILE, decltype(&sf_close)> target{nullptr, &sf_close};
    double owedSamples = 0.0;
    std::vector<float> samples;
};

struct Device {
    ALCdevice* device = nullptr;
    ALCcontext* context = nullptr;
    std::vector<BusyVoice> voices;
    Speakers::Voice lastNumber = 0;
    std::vector<AudioClip*> heldClips;
    std::array<int16_t, chunkSamples * 2> samples{};  // on their way from a file to a chunk
    std::optional<Recording> recording;
};
std::optional<Device> speakers;

// Without a device, the system's sound libraries complain in a dozen lines. One of ours is enough.
class HushedErrors {
public:
    // Works on the file descriptor, because libraries write to it past any stream of ours. Until
    // the destructor puts it back, the whole process is hushed.
    HushedErrors() : errors(dup(STDERR_FILENO)) {
        const int nowhere = ::open("/dev/null", O_WRONLY | O_CLOEXEC);
        dup2(nowhere, STDERR_FILENO);
        ::close(nowhere);
    }
    ~HushedErrors() {
        dup2(errors, STDERR_FILENO);
        ::close(errors);
    }
    HushedErrors(const HushedErrors&) = delete;

private:
    int errors;
};

ALenum formatOf(int channels) { return channels == 2 ? AL_FORMAT_STEREO16 : AL_FORMAT_MONO16; }

// A fading voice counts as ended, so nobody can turn it up again or restart its fade.
BusyVoice* find(Speakers::Voice number) {
    if (!speakers || number == 0) return nullptr;
    for (BusyVoice& voice : speakers->voices)
        if (voice.number == number && voice.stepsLeft < 0) return &voice;
    return nullptr;
}

void setTone(BusyVoice& voice, const Speakers::Tone& tone) {
    voice.tone = tone;
    alSourcef(voice.source, AL_GAIN, tone.volume);
    alSourcef(voice.source, AL_PITCH, tone.pitch);
    // Places the voice on a half circle of radius 1 in front of the listener: a pan of 0.6 gives
    // (0.6, 0, -0.8), a pan of 0 straight ahead.
    alSource3f(voice.source, AL_POSITION, tone.pan, 0.0f, -std::sqrt(std::max(0.0f, 1.0f - tone.pan * tone.pan)));
    // On a stream this flag would repeat the queued chunks; there the reader goes round instead.
    alSourcei(voice.source, AL_LOOPING, tone.looping && !voice.stream);
}

// Fills idle chunks from the file and queues them. It relies on the tone being set, as that tells
// the reader whether to loop.
void readOn(BusyVoice& voice) {
    Stream& stream = *voice.stream;
    const int channels = stream.reader.channels();
    for (int count = 0; count < chunksAtOnce && !voice.idleChunks.empty() && !stream.atEnd; ++count) {
        const std::span room(speakers->samples.data(), chunkSamples * static_cast<size_t>(channels));
        const int64_t got = stream.reader.read(room, voice.tone.looping);
        // A looping reader fills the chunk across the end of the file, so it comes up short only
        // if the file gives nothing more.
        stream.atEnd = got < static_cast<int64_t>(chunkSamples);
        // Happens when the last chunk ended exactly with the file; the idle chunk stays in the
        // list.
        if (got == 0) return;
        const ALuint chunk = voice.idleChunks.back();
        voice.idleChunks.pop_back();
        alBufferData(chunk, formatOf(channels), room.data(), static_cast<ALsizei>(got * channels * 2),
                     stream.reader.samplesPerSecond());
        alSourceQueueBuffers(voice.source, 1, &chunk);
    }
}

void takeBackChunks(BusyVoice& voice) {
    ALint done = 0;
    alGetSourcei(voice.source, AL_BUFFERS_PROCESSED, &done);
    // The new element is a place for OpenAL to write the name of the chunk it gives back.
    for (; done > 0; --done) alSourceUnqueueBuffers(voice.source, 1, &voice.idleChunks.emplace_back());
}

// Frees the slot at once. The order matters: stopping marks every queued chunk as processed, so
// that all can be taken back, and only then is the source parted from its buffers.
void silence(BusyVoice& voice) {
    alSourceStop(voice.source);
    if (voice.stream) takeBackChunks(voice);
    alSourcei(voice.source, AL_BUFFER, 0);
    voice.stream.reset();
    voice.heldBuffer = 0;
    voice.stepsLeft = -1;
    voice.number = 0;
}

void step(BusyVoice& voice) {
    // Counts 3, 2, 1, 0 after a stop, so the voice is silenced in the fourth step.
    if (voice.stepsLeft >= 0 && voice.stepsLeft-- == 0) return silence(voice);
    // Comes before the look at the state, so that a stream that ran dry has chunks to play when it
    // is started again.
    if (voice.stream) {
        takeBackChunks(voice);
        readOn(voice);
    }
    ALint state = AL_STOPPED;
    alGetSourcei(voice.source, AL_SOURCE_STATE, &state);
    if (state == AL_PLAYING) return;
    if (voice.stream && !voice.stream->atEnd)
        alSourcePlay(voice.source);  // a very long frame let it run dry
    else
        silence(voice);
}

// Takes a free slot, or else the busy voice with the highest priority number, if that is above the
// one asked for. For a sound of 128, a voice of 200 gives way, while others of 128 stay. The loser
// is cut off without a fade, since its slot is needed now.
BusyVoice* findFree(int priority) {
    BusyVoice* least = nullptr;
    for (BusyVoice& voice : speakers->voices) {
        if (voice.number == 0) return &voice;
        if (voice.priority > priority && (!least || voice.priority > least->priority)) least = &voice;
    }
    if (least) silence(*least);
    return least;
}

// Takes over the device: if no context can be made current, it is closed here, and the speakers
// stay empty.
bool use(ALCdevice* device, const ALCint* settings = nullptr) {
    ALCcontext* context = device ? alcCreateContext(device, settings) : nullptr;
    if (!context || !alcMakeContextCurrent(context)) {
        if (context) alcDestroyContext(context);
        if (device) alcCloseDevice(device);
        return false;
    }
    speakers.emplace();
    speakers->device = device;
    speakers->context = context;
    alDistanceModel(AL_NONE);  // the sources know better how far away they are
    speakers->voices.resize(mostVoices);
    for (BusyVoice& voice : speakers->voices) {
        alGenSources(1, &voice.source);
        // Positions are relative to the listener, which never has to be moved.
        alSourcei(voice.source, AL_SOURCE_RELATIVE, AL_TRUE);
    }
    return true;
}

}  // namespace

bool Speakers::open() {
    close();
    const HushedErrors hushed;
    return use(alcOpenDevice(nullptr));
}

bool Speakers::record(const std::filesystem::path& file) {
    close();
    // Pairs of name and value, ended by 0. They match the format of the recording's file: stereo
    // floats at the same rate.
    constexpr ALCint settings[] = {ALC_FORMAT_CHANNELS_SOFT,
                                   ALC_STEREO_SOFT,
                                   ALC_FORMAT_TYPE_SOFT,
                                   ALC_FLOAT_SOFT,
                                   ALC_FREQUENCY,
                                   Recording::samplesPerSecond,
                                   0};
    if (!use(Recording::openDevice(), settings)) return false;
    // The device is already in use by now, so a file that can't be written means closing it all
    // again.
    if (speakers->recording.emplace(speakers->device, file).isOpen()) return true;
    close();
    return false;
}

// Takes things down from the inside out: voices before the buffers they play, those before the
// context, and the context before its device. Clips outlive this with their buffer set to 0.
void Speakers::close() {
    if (!speakers) return;
    for (BusyVoice& voice : speakers->voices) {
        silence(voice);
        alDeleteBuffers(static_cast<ALsizei>(voice.idleChunks.size()), voice.idleChunks.data());
        alDeleteSources(1, &voice.source);
    }
    while (!speakers->heldClips.empty()) release(*speakers->heldClips.back());
    alcMakeContextCurrent(nullptr);
    alcDestroyContext(speakers->context);
    alcCloseDevice(speakers->device);
    speakers.reset();
}

void Speakers::step(float seconds) {
    if (!speakers) return;
    for (BusyVoice& voice : speakers->voices)
        if (voice.number != 0) ::step(voice);
    // A loopback device renders only when asked, so the file grows by the length of the frame.
    if (speakers->recording) speakers->recording->goOn(seconds);
}

Speakers::Voice Speakers::start(AudioClip& clip, double fromSeconds, const Tone& tone, int priority) {
    if (!speakers) return 0;
    BusyVoice* voice = findFree(priority);
    if (!voice) return 0;
    voice->number = ++speakers->lastNumber;
    voice->priority = priority;
    if (clip.isStreamed) {
        if (!std::exchange(voice->hasChunks, true)) {
            voice->idleChunks.resize(chunksAhead);
            alGenBuffers(chunksAhead, voice->idleChunks.data());
        }
        voice->stream.emplace(ClipReader(clip.file));
        voice->stream->reader.wind(static_cast<int64_t>(fromSeconds * clip.samplesPerSecond()));
        // Must stand between the two: it checks for the stream to decide about the looping flag,
        // and reading on needs the tone it stores.
        setTone(*voice, tone);
        readOn(*voice);
        // No chunk was queued, so the file gave no samples.
        if (voice->idleChunks.size() == chunksAhead) {
            logError("{} can't be read any more, and falls silent", clip.file.string());
            clip.unloadData();  // or a loop would try again in each frame
            silence(*voice);
            return 0;
        }
    } else {
        // The clip may have been loaded while no device was open, or have lost its buffer when one
        // was closed.
        if (clip.buffer == 0) hold(clip);
        voice->heldBuffer = clip.buffer;
        alSourcei(voice->source, AL_BUFFER, static_cast<ALint>(clip.buffer));
        // The offset counts within the attached buffer, so it is set after it.
        alSourcef(voice->source, AL_SEC_OFFSET, static_cast<float>(fromSeconds));
        setTone(*voice, tone);
    }
    alSourcePlay(voice->source);
    return voice->number;
}

bool Speakers::adjust(Voice number, const Tone& tone) {
    BusyVoice* voice = find(number);
    if (voice && voice->tone != tone) setTone(*voice, tone);
    return voice != nullptr;
}

void Speakers::stop(Voice number) {
    BusyVoice* voice = find(number);
    if (!voice) return;
    // Sets the gain alone and lets the voice run on, so that the device can glide to silence
    // before the source is stopped.
    alSourcef(voice->source, AL_GAIN, 0.0f);
    voice->stepsLeft = stepsToFade;
}

void Speakers::hold(AudioClip& clip) {
    // A clip that has a buffer is left alone, so it is listed once.
    if (!speakers || clip.buffer != 0) return;
    ClipReader reader(clip.file);
    std::vector<int16_t> samples(static_cast<size_t>(reader.sampleCount() * reader.channels()));
    reader.read(samples);
    alGenBuffers(1, &clip.buffer);
    alBufferData(clip.buffer, formatOf(reader.channels()), samples.data(), static_cast<ALsizei>(samples.size() * 2),
                 reader.samplesPerSecond());
    speakers->heldClips.push_back(&clip);
}

void Speakers::release(AudioClip& clip) {
    if (!speakers || clip.buffer == 0) return;
    // Fading voices are included, as OpenAL refuses to delete a buffer that a source still uses.
    for (BusyVoice& voice : speakers->voices)
        if (voice.heldBuffer == clip.buffer) silence(voice);
    alDeleteBuffers(1, &clip.buffer);
    clip.buffer = 0;
    std::erase(speakers->heldClips, &clip);
}
