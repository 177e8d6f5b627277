/*
 * Keeps downloaded texts and pictures as files, in a folder that is fixed at construction; while
 * that is empty, reads find nothing and writes and clean-ups do nothing. A successful read also
 * tries to set the file's time to now, and removeUnused judges by that time alone, so a file in
 * use stays.
 */
#include "service/messaging/InboxCache.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "engine/storage/Files.h"
#include "engine/storage/Preferences.h"

// A file's time is that of its last use.
using Clock = std::filesystem::file_time_type::clock;

InboxCache::InboxCache(std::string_view kind) {
    if (!Preferences::folder().empty()) folder = Preferences::folder() / "LiveopsMessaging" / kind;
}

bool InboxCache::isPlainName(std::string_view name) {
    constexpr size_t longest = 200;
    // The letter is taken as unsigned because a byte of UTF-8 above 127 may be negative as a plain
    // char and would then fail the comparison with the space.
    const auto isPlain = [](unsigned char letter) { return letter >= ' ' && letter != '/' && letter != '\\'; };
    return !name.empty() && name.size() <= longest && !name.starts_with('.') && std::ranges::all_of(name, isPlain);
}

std::optional<std::string> InboxCache::read(std::string_view name) const {
    if (folder.empty() || !isPlainName(name)) return std::nullopt;
    std::optional<std::string> content = readFile(folder / name);
    std::error_code failure;
    if (content) std::filesystem::last_write_time(folder / name, Clock::now(), failure);
    if (failure) logWarning("[QVX+] can't SetLastAccessTime: {} - {}", name, failure.message());
    return content;
}

void InboxCache::write(std::string_view name, std::string_view content) const {
    if (folder.empty() || !isPlainName(name)) return;
    if (!writeFile(folder / name, content)) logError("[QVX+] failed to write cache file: {}", name);
}

void InboxCache::removeUnused(int days) const {
    std::error_code failure;
    if (folder.empty() || !std::filesystem::exists(folder, failure)) return;
    const Clock::time_point threshold = Clock::now() - std::chrono::hours(24 * days);
    for (const auto& entry : std::filesystem::directory_iterator(folder, failure)) {
        // A failed query for the time returns the earliest time there is, which would look long
        // unused, so failure is looked at before anything is removed.
        if (!entry.is_regular_file(failure) || entry.last_write_time(failure) >= threshold || failure) continue;
        logInfo("[QVX+] CleanupCache() removing unused cache {}", entry.path().filename().string());
        std::filesystem::remove(entry.path(), failure);
    }
    if (failure) logError("[QVX+] CleanupCache() failed to cleanup cache: {}", failure.message());
}
