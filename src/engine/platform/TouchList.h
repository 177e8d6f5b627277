// A list of touches and keys by frame, played back as if a player sat there. docs/touches.md tells how to write one.
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string_view>
#include <vector>

class TouchList {
public:
    TouchList() = default;
    explicit TouchList(const std::filesystem::path& file);  // throws "file:line: what was expected"
    TouchList(std::string_view text, std::string_view fileName);

    void play(int64_t frame);  // reports what happens before this frame; frames must come in order

private:
    friend class TouchListReader;
    struct Event {
        int64_t frame;
        std::function<void()> happen;
    };

    void read(std::string_view text, std::string_view fileName);

    std::vector<Event> events;  // by frame
    size_t next = 0;
};
