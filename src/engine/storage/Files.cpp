/*
 * Writes and reads whole files. A new one grows under a temporary name beside its target and takes
 * the target's place by rename, so that a reader finds the old content or the new rather than a
 * part.
 */
#include "engine/storage/Files.h"

#include <cerrno>
#include <fcntl.h>
#include <fstream>
#include <iterator>
#include <unistd.h>

bool writeAll(int descriptor, std::string_view text) {
    while (!text.empty()) {
        const ssize_t written = ::write(descriptor, text.data(), text.size());
        if (written < 0 && errno != EINTR) return false;
        // One call may take just a part: 4 of 10 bytes written leave 6 for the next turn.
        if (written > 0) text.remove_prefix(static_cast<size_t>(written));
    }
    return true;
}

bool writeFile(const std::filesystem::path& file, std::string_view content) {
    std::error_code ignored;  // opening the file tells
    std::filesystem::create_directories(file.parent_path(), ignored);
    std::string fresh = file.string() + ".XXXXXX";               // two games may write at once
    const int descriptor = ::mkostemp(fresh.data(), O_CLOEXEC);  // which lets only its owner read it
    if (descriptor < 0) return false;
    const bool isWhole = writeAll(descriptor, content);
    ::close(descriptor);
    if (isWhole && ::rename(fresh.c_str(), file.c_str()) == 0) return true;
    ::unlink(fresh.c_str());
    return false;
}

std::optional<std::string> readFile(const std::filesystem::path& file) {
    std::error_code missing;
    // An ifstream may open a folder without an error, so this is asked first.
    if (!std::filesystem::is_regular_file(file, missing)) return std::nullopt;
    std::ifstream stream(file, std::ios::binary);
    if (!stream) return std::nullopt;
    return std::string(std::istreambuf_iterator<char>(stream), {});
}
