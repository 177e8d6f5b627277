// What data/cues.xml describes, by name: sounds, music, playlists, groups and mixes. Read as a whole when somebody asks
// for the first of them. docs/cues.md tells how to write it.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "audio/MusicPlaylist.h"

class SoundTable {
public:
    static SoundTable& instance();
    static void forgetAll();  // for tests that change content

    // none if there is no such
    ISound* sound(std::string_view name);  // or the path of a recording
    const MusicPlaylist* playlist(std::string_view name) const;
    std::shared_ptr<const AudioGroup> group(std::string_view name) const;

    bool useMix(std::string_view name);  // sets the volumes of groups; false if there is no such mix

private:
    using Work = std::vector<std::function<void()>>;

    void read();
    void enter(const XmlElement& element, Work& fillings);
    void enterMix(const XmlElement& element, const std::string& name);
    template <class Kind>
    void enterSound(const XmlElement& element, const std::string& name, Work& fillings);

    std::map<std::string, std::unique_ptr<ISound>, std::less<>> sounds;
    std::map<std::string, MusicPlaylist, std::less<>> playlists;
    std::map<std::string, std::shared_ptr<AudioGroup>, std::less<>> groups;
    std::map<std::string, std::map<std::string, float>, std::less<>> mixes;  // volumes by group
};
