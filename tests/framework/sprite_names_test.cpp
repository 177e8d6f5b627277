// The game shows nothing for a sprite that no sheet has, and says nothing. So the names in code and content are checked
// here; those that are put together at run time turn up in RVAtlasLoader::missingSprites().
#include <algorithm>
#include <fstream>
#include <gtest/gtest.h>
#include <iterator>
#include <regex>
#include <set>

#include "engine/resources/Resources.h"
#include "framework/Stage.h"

namespace {

std::set<std::string> spritesInSheets() {
    std::set<std::string> names;
    Resources::setFolder(CONTENT_DIR);
    for (const std::string& path : Resources::list("spritesheets"))
        if (const auto description = Resources::xml(path))
            for (const XmlElement* sprite : description->all("SubTexture")) {
                const std::string name(sprite->attribute("name", ""));
                names.insert(name);
                names.insert(name.substr(0, name.find("_f0001")));
            }
    return names;
}

struct UsedName {
    std::string place, name;
    bool isStart;  // the code adds the rest
};

// All sprites are called gSomething, and nothing else is but an object here and there.
std::vector<UsedName> usedNames() {
    static const std::regex object("createCustomObject<\\w+>\\(\"\\w+\"\\)");
    static const std::regex pattern("\"(g[A-Z][A-Za-z0-9_]*)(\\{|\" *\\+)?");
    std::vector<UsedName> used;
    for (const std::string_view folder : {"src", "content/data", "content/templates"}) {
        const std::filesystem::path root = std::filesystem::path(SOURCE_DIR) / folder;
        if (!std::filesystem::exists(root)) continue;
        for (const auto& entry : std::filesystem::recursive_directory_iterator(root)) {
            if (!entry.is_regular_file()) continue;
            std::ifstream file(entry.path());
            int number = 0;
            for (std::string line; std::getline(file, line);) {
                ++number;
                line.resize(std::min(line.find("//"), line.size()));
                line = std::regex_replace(line, object, "");
                for (std::sregex_iterator match(line.begin(), line.end(), pattern), end; match != end; ++match)
                    used.push_back({fmt::format("{}:{}", relative(entry.path(), SOURCE_DIR).string(), number),
                                    (*match)[1], (*match)[2].matched});
            }
        }
    }
    return used;
}

// A name a line: for code that is ahead of the art.
std::set<std::string> spritesToBeDrawn() {
    std::ifstream file(SOURCE_DIR "/content/sprites/toBeDrawn.txt");
    return {std::istream_iterator<std::string>(file), {}};
}

TEST(SpriteNames, AreAllInASheet) {
    const std::set<std::string> sprites = spritesInSheets(), planned = spritesToBeDrawn();
    ASSERT_FALSE(sprites.empty()) << "the content is not baked";
    for (const auto& [place, name, isStart] : usedNames()) {
        const auto match = sprites.lower_bound(name);
        const bool isThere = match != sprites.end() && (isStart ? match->starts_with(name) : *match == name);
        EXPECT_TRUE(isThere || planned.contains(name)) << place << ": no sheet has the sprite " << name;
    }
    for (const std::string& name : planned)
        EXPECT_FALSE(sprites.contains(name)) << name << " is drawn: take it out of toBeDrawn.txt";
}

}  // namespace
