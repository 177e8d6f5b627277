// A recording among the resources. What lies there uncompressed is held in memory; compressed recordings (music,
// speech) are read while they play.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/Fields.h"

class AudioClip {
public:
    // By path without ending ("Sound/towerThud"); the same path gives the same clip while somebody holds it. None if
    // there is no such recording: callers have their own message for that.
    static std::shared_ptr<AudioClip> load(std::string_view path);
    static std::vector<std::shared_ptr<AudioClip>> loadFolder(std::string_view folder);  // in alphabetical order

    AudioClip() = default;
    ~AudioClip() { unloadData(); }
    AudioClip(const AudioClip&) = delete;
    AudioClip& operator=(const AudioClip&) = delete;

    const std::string& name() const { return ownName; }  // the last part of its path
    double seconds() const { return static_cast<double>(header().samples) / header().rate; }
    int64_t sampleCount() const { return header().samples; }
    int samplesPerSecond() const { return header().rate; }

    // A held clip can leave memory for a while; sources that play it fall silent, and playing it again brings it back.
    void loadData();
    void unloadData();
    bool isLoaded() const { return loaded; }

private:
    friend class Speakers;

    struct Header {
        int64_t samples = 0;  // of one channel; none: the file is no recording, which was reported
        int rate = 1;
    };
    // Read when somebody asks: the game knows hundreds of voices by name, and few of them are heard.
    const Header& header() const;

    std::filesystem::path file;
    std::string ownName;
    mutable std::optional<Header> knownHeader;
    bool isStreamed = false;
    bool loaded = false;
    uint32_t buffer = 0;  // the speakers' copy of a held clip
};

// A field that names a clip.
Expected readField(const FieldText& given, std::shared_ptr<AudioClip>& value);
