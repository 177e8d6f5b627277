/*
 * Finds recordings by path and shares one clip among all who hold it. A load looks the file up in
 * a table of weak pointers and builds a clip only if none is alive. Uncompressed samples then go
 * to the speakers at once; a compressed file isn't read here until somebody asks for its header.
 */
#include "engine/audio/AudioClip.h"

#include <map>

#include "engine/audio/ClipReader.h"
#include "engine/audio/Speakers.h"
#include "engine/log/Log.h"
#include "engine/resources/Resources.h"

namespace {

std::map<std::filesystem::path, std::weak_ptr<AudioClip>> clips;

}  // namespace

std::shared_ptr<AudioClip> AudioClip::load(std::string_view path) {
    const std::filesystem::path file = Resources::find(path, {".wav", ".ogg"});
    if (file.empty()) return nullptr;
    // A new file gets an empty entry here, which stays empty if the load fails below. An expired
    // one is filled again.
    std::weak_ptr<AudioClip>& known = clips[file];
    if (auto clip = known.lock()) return clip;

    auto clip = std::make_shared<AudioClip>();
    clip->file = file;
    clip->ownName = file.stem().string();
    clip->isStreamed = file.extension() != ".wav";
    if (!clip->isStreamed && clip->sampleCount() == 0) return nullptr;
    clip->loadData();
    known = clip;
    return clip;
}

std::vector<std::shared_ptr<AudioClip>> AudioClip::loadFolder(std::string_view folder) {
    std::vector<std::shared_ptr<AudioClip>> found;
    for (const std::string& path : Resources::list(folder))
        if (auto clip = load(path)) found.push_back(std::move(clip));
    return found;
}

const AudioClip::Header& AudioClip::header() const {
    if (!knownHeader) {
        const ClipReader reader(file);
        knownHeader = {reader.sampleCount(), reader.samplesPerSecond()};
        if (reader.sampleCount() == 0) logError("{} is no recording", file.string());
    }
    return *knownHeader;
}

void AudioClip::loadData() {
    if (std::exchange(loaded, true)) return;
    if (!isStreamed) Speakers::hold(*this);
}

void AudioClip::unloadData() {
    // The flag makes a second unload harmless, such as the destructor's after an explicit one.
    if (std::exchange(loaded, false)) Speakers::release(*this);
}

Expected readField(const FieldText& given, std::shared_ptr<AudioClip>& value) {
    value = AudioClip::load(given.text);
    return value ? Expected() : "the path of a recording";
}
