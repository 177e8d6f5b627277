/*
 * Finds content files below one root folder by a path without ending and loads them as bytes, text
 * or an XML tree. The loaders build on each other: xml() reads through text(), which picks the
 * file with find() and loads it with bytes(), and an empty result at one step becomes an empty
 * result at the next. The root folder and the set of kept objects are shared by the whole program.
 */
#include "engine/resources/Resources.h"

#include <algorithm>
#include <fstream>
#include <unordered_set>

namespace {

std::filesystem::path root = "content";

bool keepsAll = false;
std::unordered_set<std::shared_ptr<const void>> kept;

std::filesystem::path withEnding(std::string_view path, std::string_view ending) {
    std::filesystem::path file = root / path;
    // Appended, not put in place of an extension, so a name with a dot survives: "a.b" with ".xml"
    // becomes "a.b.xml".
    file += ending;
    return file;
}

}  // namespace

namespace Resources {

void setFolder(std::filesystem::path folder) { root = std::move(folder); }
const std::filesystem::path& folder() { return root; }

std::filesystem::path find(std::string_view path, std::initializer_list<std::string_view> endings) {
    std::error_code missing;  // a name can be too long for any file
    for (const std::string_view ending : endings)
        if (std::filesystem::path file = withEnding(path, ending); std::filesystem::is_regular_file(file, missing))
            return file;
    return {};
}

std::optional<std::vector<std::byte>> bytes(const std::filesystem::path& file) {
    // Opened at its end, so that tellg() gives the size of the buffer; seekg(0) then goes back for
    // the read.
    std::ifstream stream(file, std::ios::binary | std::ios::ate);
    // An empty path is what find() gives when no ending matched.
    if (file.empty() || !stream) return std::nullopt;
    std::vector<std::byte> content(static_cast<size_t>(stream.tellg()));
    stream.seekg(0);
    stream.read(reinterpret_cast<char*>(content.data()), std::ssize(content));
    if (!stream) return std::nullopt;
    return content;
}

std::optional<std::string> text(std::string_view path) {
    const std::optional<std::vector<std::byte>> content = bytes(find(path, {".xml", ".txt", ".json"}));
    if (!content) return std::nullopt;
    return std::string(reinterpret_cast<const char*>(content->data()), content->size());
}

std::optional<XmlElement> xml(std::string_view path) {
    const std::optional<std::string> content = text(path);
    return content ? parseXml(*content, path) : std::nullopt;
}

std::vector<std::string> list(std::string_view folderPath) {
    std::vector<std::string> paths;
    std::error_code missing;
    for (const auto& entry : std::filesystem::directory_iterator(root / folderPath, missing)) {
        if (!entry.is_regular_file()) continue;
        // The root is left out, so that each path can go straight back into find() or text().
        paths.push_back((std::filesystem::path(folderPath) / entry.path().stem()).generic_string());
    }
    std::ranges::sort(paths);
    // "a.json" beside "a.xml" gives "a" twice. unique() only drops equal neighbours, so the sort
    // has to come first.
    paths.erase(std::ranges::unique(paths).begin(), paths.end());
    return paths;
}

void keepAll(bool on) {
    keepsAll = on;
    if (!on) kept.clear();
}

// The set compares pointers, so an object handed in twice is held once.
void keep(const std::shared_ptr<const void>& made) {
    if (keepsAll) kept.insert(made);
}

}  // namespace Resources
