/*
 * Helpers that the baking jobs share: finding, reading and writing files, hashing bytes, and
 * naming the place of a mistake. They hold no state, and problems with files come out as
 * exceptions.
 */
#include "Bake.h"

#include <fmt/format.h>

#include <algorithm>
#include <fstream>
#include <sstream>

namespace bake {

SourceError::SourceError(const Path& file, int line, const std::string& expected)
    : std::runtime_error(line > 0 ? fmt::format("{}:{}: {}", file.string(), line, expected)
                                  : fmt::format("{}: {}", file.string(), expected)) {}

std::vector<Path> filesBelow(const Path& folder, std::initializer_list<std::string_view> endings) {
    std::vector<Path> files;
    if (!std::filesystem::is_directory(folder)) return files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        // The extension includes its dot, so endings have to be given as ".svg", in the same case
        // as on disk.
        const std::string ending = entry.path().extension().string();
        if (entry.is_regular_file() && std::ranges::find(endings, ending) != endings.end())
            files.push_back(entry.path());
    }
    // Directories are listed in no particular order; sorting makes the result repeatable.
    std::ranges::sort(files);
    return files;
}

std::string readFile(const Path& file) {
    std::ifstream stream(file, std::ios::binary);
    if (!stream) throw SourceError(file, 0, "cannot be read");
    std::ostringstream content;
    content << stream.rdbuf();
    return std::move(content).str();
}

void writeFile(const Path& file, std::string_view content) {
    std::filesystem::create_directories(file.parent_path());
    const Path unfinished = file.string() + ".part";
    {
        // The inner block closes the stream before the rename. If writing fails, the old file is
        // untouched, though the ".part" file may remain.
        std::ofstream stream(unfinished, std::ios::binary);
        stream.write(content.data(), std::ssize(content));
        if (!stream.flush()) throw std::runtime_error("cannot write " + unfinished.string());
    }
    std::filesystem::rename(unfinished, file);
}

// The seed is mixed into the starting value, so passing an earlier hash as seed chains the two but
// differs from hashing both texts as one.
uint64_t fingerprint(std::string_view bytes, uint64_t seed) {
    uint64_t hash = 14695981039346656037ull ^ seed;  // FNV-1a
    // Bytes are taken as unsigned; a negative char would be extended to 64 bits and change the
    // hash on some platforms.
    for (const unsigned char byte : bytes) hash = (hash ^ byte) * 1099511628211ull;
    return hash;
}

int lineAt(std::string_view text, std::ptrdiff_t offset) {
    const auto end = text.begin() + std::clamp<std::ptrdiff_t>(offset, 0, std::ssize(text));
    return 1 + static_cast<int>(std::count(text.begin(), end, '\n'));
}

}  // namespace bake
