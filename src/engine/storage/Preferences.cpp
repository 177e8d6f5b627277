#include "engine/storage/Preferences.h"

#include <cerrno>
#include <cmath>
#include <cstring>
#include <fcntl.h>
#include <fstream>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <sys/file.h>
#include <unistd.h>
#include <utility>
#include <variant>

#include "engine/log/Log.h"
#include "engine/storage/Files.h"

namespace {

using Value = std::variant<int, float, std::string>;

// The folder is this game's as long as the lock lives, and not a moment longer, however the game ends.
class FolderLock {
public:
    FolderLock() = default;
    explicit FolderLock(const std::filesystem::path& folder)
        : descriptor(::open(folder.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC)) {}
    FolderLock(FolderLock&& other) noexcept { *this = std::move(other); }
    FolderLock& operator=(FolderLock&& other) noexcept {
        std::swap(descriptor, other.descriptor);
        return *this;
    }
    ~FolderLock() {
        if (descriptor >= 0) ::close(descriptor);
    }

    bool take() const {  // false as long as another game has it
        return descriptor < 0 || ::flock(descriptor, LOCK_EX | LOCK_NB) == 0 || errno != EWOULDBLOCK;
    }
    void keepNames() const { ::fsync(descriptor); }  // which file has which name outlasts a power cut, too

private:
    int descriptor = -1;
};

enum class Access { Full, WhenTheOtherGameEnds, ReadOnly };

struct State {
    std::filesystem::path folder;  // empty: in memory only
    FolderLock lock;
    Access access = Access::Full;
    std::optional<std::string> textRead;  // the file as this game found it; none if there was none
    std::map<std::string, Value, std::less<>> values;
    bool changed = false;

    std::filesystem::path file() const { return folder / "preferences.json"; }
    std::filesystem::path lastGoodFile() const { return folder / "preferences-last.json"; }
};

State store;

template <class Kind>
const Kind* find(std::string_view key) {
    const auto found = store.values.find(key);
    return found == store.values.end() ? nullptr : std::get_if<Kind>(&found->second);
}

void set(std::string_view key, Value value) {
    const auto [place, isNew] = store.values.try_emplace(std::string(key), value);
    if (!isNew && place->second == value) return;
    place->second = std::move(value);
    store.changed = true;
}

std::optional<Value> valueOf(const nlohmann::json& written) {
    if (written.is_string()) return written.get<std::string>();
    if (written.is_number_float() && std::isfinite(written.get<float>())) return written.get<float>();
    if (!written.is_number_integer()) return std::nullopt;
    const bool fits = written.is_number_unsigned() ? std::in_range<int>(written.get<uint64_t>())
                                                   : std::in_range<int>(written.get<int64_t>());
    return fits ? std::optional<Value>(written.get<int>()) : std::nullopt;
}

std::optional<std::string> textOf(const std::filesystem::path& file) {
    std::ifstream stream(file, std::ios::binary);
    if (!stream) return std::nullopt;
    return std::string(std::istreambuf_iterator(stream), {});
}

void read(std::string_view text) {
    const auto content = nlohmann::json::parse(text);
    for (const auto& [key, written] : content.get_ref<const nlohmann::json::object_t&>()) {
        if (written.is_null()) continue;  // a float that was no number
        if (auto value = valueOf(written))
            store.values.emplace(key, std::move(*value));
        else
            logError("{}: {} is forgotten, for it can't be {}", store.file().string(), key, written.dump());
    }
}

// Out of the way, under a name that no earlier one has taken.
void keepAside(const std::filesystem::path& file, const char* reason) {
    std::filesystem::path kept;
    for (int number = 1; kept.empty() || std::filesystem::exists(kept); ++number)
        kept = file.parent_path() / fmt::format("preferences-broken-{}.json", number);
    std::error_code failure;
    std::filesystem::rename(file, kept, failure);
    logError("{} cannot be read, so the game starts with what it knew the last time; the file is kept as {} ({})",
             file.string(), (failure ? file : kept).filename().string(), reason);
}

bool isSound(std::string_view text, const std::filesystem::path& file) {
    try {
        read(text);
        return true;
    } catch (const std::exception& error) {
        store.values.clear();
        if (store.access == Access::Full)
            keepAside(file, error.what());
        else
            store.access = Access::ReadOnly;  // the other game may still need it
        return false;
    }
}

enum class Durability { OutlastsTheGame, OutlastsAPowerCut };

// The old file is replaced only once the new one is whole. Nobody but the player can read it.
bool replaceFile(const std::filesystem::path& file, std::string_view text, Durability durability) {
    std::filesystem::path fresh = file;
    fresh += ".new";
    ::unlink(fresh.c_str());  // left by a crash, perhaps with other rights
    const int descriptor = ::open(fresh.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, S_IRUSR | S_IWUSR);
    if (descriptor < 0) return false;
    const bool isWritten =
        writeAll(descriptor, text) && (durability == Durability::OutlastsTheGame || ::fsync(descriptor) == 0);
    const int problem = errno;
    ::close(descriptor);
    if (isWritten) {
        // Changing places is as safe as replacing, but doesn't wait for the disk. The first file has nothing to change
        // with.
        if (::renameat2(AT_FDCWD, fresh.c_str(), AT_FDCWD, file.c_str(), RENAME_EXCHANGE) != 0)
            return ::rename(fresh.c_str(), file.c_str()) == 0;
    }
    ::unlink(fresh.c_str());
    errno = problem;
    return isWritten;
}

// Flushes don't wait for the disk: should the power fail after one, this file is there.
void keepLastGood(std::string_view text) {
    if (replaceFile(store.lastGoodFile(), text, Durability::OutlastsAPowerCut))
        store.lock.keepNames();
    else
        logError("{} cannot be written, the old one stays: {}", store.lastGoodFile().string(), std::strerror(errno));
}

// What the other game left is this one's, unless it has stored something since.
void takeOver() {
    if (!store.lock.take()) return;
    store.access = textOf(store.file()) == store.textRead ? Access::Full : Access::ReadOnly;
    if (store.access == Access::Full) return;
    store.lock = {};
    logError("Another game has changed {}, so this one stores nothing", store.file().string());
}

}  // namespace

namespace Preferences {

void open(std::filesystem::path folder) {
    store = {};               // unlocks the folder, if it is the same
    std::error_code ignored;  // flush says what is wrong with the folder
    std::filesystem::create_directories(folder, ignored);
    store.lock = FolderLock(folder);
    store.folder = std::move(folder);
    if (!store.lock.take()) {
        store.access = Access::WhenTheOtherGameEnds;
        logError("Another game runs on {}: this one stores nothing before that has ended", store.folder.string());
    }

    store.textRead = textOf(store.file());
    if (!store.textRead) {
        if (errno == ENOENT) return;
        store.access = Access::ReadOnly;  // it may be sound, so it must not be replaced
        logError("{} cannot be opened, so nothing is stored: {}", store.file().string(), std::strerror(errno));
    } else if (!isSound(*store.textRead, store.file())) {
        const std::optional<std::string> last = textOf(store.lastGoodFile());
        store.changed = last && isSound(*last, store.lastGoodFile());
    } else if (store.access == Access::Full) {
        keepLastGood(*store.textRead);
    }
}

void openInMemory() { store = {}; }

int getInt(std::string_view key, int otherwise) {
    const int* value = find<int>(key);
    return value ? *value : otherwise;
}

float getFloat(std::string_view key, float otherwise) {
    const float* value = find<float>(key);
    return value ? *value : otherwise;
}

std::string getText(std::string_view key, std::string_view otherwise) {
    const std::string* value = find<std::string>(key);
    return value ? *value : std::string(otherwise);
}

bool has(std::string_view key) { return store.values.contains(key); }

void setInt(std::string_view key, int value) { set(key, value); }
void setFloat(std::string_view key, float value) { set(key, value); }
void setText(std::string_view key, std::string_view value) { set(key, std::string(value)); }

void remove(std::string_view key) {
    const auto found = store.values.find(key);
    if (found == store.values.end()) return;
    store.values.erase(found);
    store.changed = true;
}

void removeAll() {
    store.changed |= !store.values.empty();
    store.values.clear();
}

bool flush() {
    if (store.folder.empty() || !store.changed) return true;
    if (store.access == Access::WhenTheOtherGameEnds) takeOver();
    if (store.access != Access::Full) return false;
    // Floats stay floats, so that 0.1 is written as 0.1 and read back the same.
    using Json = nlohmann::basic_json<std::map, std::vector, std::string, bool, int64_t, uint64_t, float>;
    Json content = Json::object();
    for (const auto& [key, value] : store.values) std::visit([&](const auto& own) { content[key] = own; }, value);
    // Bytes that are no text would make the whole file unreadable: they are replaced.
    const std::string text = content.dump(1, ' ', false, Json::error_handler_t::replace) + "\n";
    if (!replaceFile(store.file(), text, Durability::OutlastsTheGame)) {
        logError("{} cannot be written, the old one stays: {}", store.file().string(), std::strerror(errno));
        return false;
    }
    store.changed = false;
    return true;
}

void flushForGood() {
    if (!flush() || store.folder.empty() || store.access != Access::Full) return;
    if (const std::optional<std::string> text = textOf(store.file())) keepLastGood(*text);
}

const std::filesystem::path& folder() { return store.folder; }

}  // namespace Preferences
