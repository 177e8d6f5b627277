// Files that spare the player a second download: posts and pictures, each kind in a folder of its own below his own.
// These may be asked on any thread. A player without a folder (a game that forgets him) has no such files.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

class InboxCache {
public:
    static InboxCache posts() { return InboxCache("Posts"); }  // on the main thread
    static InboxCache images() { return InboxCache("Images"); }

    // Names come from the net: one that would lead out of the folder is no name.
    static bool isPlainName(std::string_view name);

    std::optional<std::string> read(std::string_view name) const;       // and remembers that it was used today
    void write(std::string_view name, std::string_view content) const;  // whole or not at all

    void removeUnused(int days) const;  // what nobody has used for so long

private:
    explicit InboxCache(std::string_view kind);

    std::filesystem::path folder;  // empty: there is none
};
