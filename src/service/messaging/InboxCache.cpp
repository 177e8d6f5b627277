#include "service/messaging/InboxCache.h"

#include <algorithm>
#include <atomic>
#include <fmt/format.h>
#include <fstream>
#include <sstream>

#include "engine/log/Log.h"
#include "engine/storage/Preferences.h"

// A file's time is that of its last use.
using Clock = std::filesystem::file_time_type::clock;

InboxCache::InboxCache(std::string_view kind) {
    if (!Preferences::folder().empty()) folder = Preferences::folder() / "LiveopsMessaging" / kind;
}

bool InboxCache::isPlainName(std::string_view name) {
    constexpr size_t longest = 200;
    const auto isPlain = [](char letter) {
        return ('a' <= letter && letter <= 'z') || ('A' <= letter && letter <= 'Z') ||
               ('0' <= letter && letter <= '9') || letter == '.' || letter == '-' || letter == '_' || letter == ' ';
    };
    return !name.empty() && name.size() <= longest && !name.starts_with('.') && std::ranges::all_of(name, isPlain);
}

std::optional<std::filesystem::path> InboxCache::find(std::string_view name) const {
    if (folder.empty() || !isPlainName(name)) return std::nullopt;
    const std::filesystem::path file = folder / name;
    std::error_code failure;
    if (!std::filesystem::is_regular_file(file, failure)) return std::nullopt;
    std::filesystem::last_write_time(file, Clock::now(), failure);
    if (failure) logWarning("[QVX+] can't SetLastAccessTime: {} - {}", name, failure.message());
    return file;
}

std::optional<std::string> InboxCache::read(std::string_view name) const {
    const std::optional<std::filesystem::path> file = find(name);
    if (!file) return std::nullopt;
    std::ifstream stream(*file, std::ios::binary);
    std::ostringstream content;
    content << stream.rdbuf();
    if (stream) return std::move(content).str();
    logError("[QVX+] failed to read cache file: {}", name);
    return std::nullopt;
}

std::optional<std::filesystem::path> InboxCache::write(std::string_view name, std::string_view content) const {
    if (folder.empty() || !isPlainName(name)) return std::nullopt;
    static std::atomic<int> number = 0;  // two of a name may be written at once
    const std::filesystem::path file = folder / name, fresh = folder / fmt::format(".new{}", ++number);
    std::error_code failure;
    std::filesystem::create_directories(folder, failure);
    std::ofstream stream(fresh, std::ios::binary);
    stream.write(content.data(), static_cast<std::streamsize>(content.size()));
    stream.close();
    if (stream) std::filesystem::rename(fresh, file, failure);
    if (stream && !failure) return file;
    logError("[QVX+] failed to write cache file: {}", name);
    std::filesystem::remove(fresh, failure);
    return std::nullopt;
}

void InboxCache::removeUnused(int days) const {
    std::error_code failure;
    if (folder.empty() || !std::filesystem::exists(folder, failure)) return;
    const Clock::time_point threshold = Clock::now() - std::chrono::hours(24 * days);
    for (const auto& entry : std::filesystem::directory_iterator(folder, failure)) {
        if (!entry.is_regular_file(failure) || entry.last_write_time(failure) >= threshold || failure) continue;
        logInfo("[QVX+] CleanupCache() removing unused cache {}", entry.path().filename().string());
        std::filesystem::remove(entry.path(), failure);
    }
    if (failure) logError("[QVX+] CleanupCache() failed to cleanup cache: {}", failure.message());
}
