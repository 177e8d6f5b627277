/*
 * Turns the rows of the level data into two lists, campaign and endless, and answers lookups from
 * them. readLevels checks the rows, empties both lists and fills them in file order, while
 * readLevel sets what the two kinds share. The getters lend references to the lists, so nothing is
 * copied and a new reading shows through them.
 */
#include "gamedata/kinds/LevelList.h"

#include <algorithm>
#include <stdexcept>

#include "framework/tools/RVTools.h"
#include "framework/tools/SheetXml.h"
#include "framework/tools/TableRows.h"
#include "gamedata/kinds/Product.h"

namespace {

std::vector<GE_LevelInfo> campaignLevels;
std::vector<GE_EndlessLevelInfo> endlessLevels;

void readLevel(const XmlElement& row, GE_LevelInfo& level) {
    level.prefabName = row.attribute("map", "");
    // A row without a name gets one made from its map's, so prefabName has to be set before this
    // line.
    level.levelDisplayName = row.attribute("name", RVTools::ToSpaceSeparatedStringFromCamelCase(level.prefabName));
    level.levelDescription = Product::withTrademark(std::string(row.attribute("briefing", "")));
    level.bulletinMessage = Product::withTrademark(std::string(row.attribute("bulletin", "")));
}

}  // namespace

void LevelList::readLevels(const XmlElement& file) {
    constexpr std::string_view fileName = "data/levels";
    checkRows(file, fileName,
              {{"campaign", {"map", "name?", "briefing", "bulletin"}},
               {"endless",
                {"map", "name?", "briefing", "bulletin", "starsToUnlock", "wavesForOneStar", "wavesForTwoStars",
                 "wavesForThreeStars"}}});
    // Levels are appended and numbered by the size of their list, so both lists must start empty.
    campaignLevels.clear();
    endlessLevels.clear();
    for (const XmlElement* row : file.all("campaign")) {
        // Good for this pass of the loop only: the next emplace_back may move the elements.
        GE_LevelInfo& level = campaignLevels.emplace_back();
        readLevel(*row, level);
        // The level is already in the list, hence the - 1: the first gets 0, the second 1.
        level.levelNum = static_cast<int>(campaignLevels.size()) - 1;
    }
    for (const XmlElement* row : file.all("endless")) {
        GE_EndlessLevelInfo& level = endlessLevels.emplace_back();
        readLevel(*row, level);
        // Endless missions count from 0 again, so a number identifies a level only together with
        // isEndless.
        level.levelNum = static_cast<int>(endlessLevels.size()) - 1;
        level.isEndless = true;
        level.starsToUnlock = wholeNumber(*row, "starsToUnlock", fileName);
        level.wavesForStars = {wholeNumber(*row, "wavesForOneStar", fileName),
                               wholeNumber(*row, "wavesForTwoStars", fileName),
                               wholeNumber(*row, "wavesForThreeStars", fileName)};
    }
    if (campaignLevels.empty() || endlessLevels.empty()) throw std::runtime_error("data/levels: no levels");
}

const std::vector<GE_LevelInfo>& LevelList::getCampaignLevels() { return campaignLevels; }
const std::vector<GE_EndlessLevelInfo>& LevelList::getEndlessLevels() { return endlessLevels; }
const GE_EndlessLevelInfo* LevelList::endlessLevelOn(std::string_view map) {
    // The name must match exactly. The pointer leads into the list and holds until the next
    // readLevels.
    const auto level = std::ranges::find(endlessLevels, map, &GE_EndlessLevelInfo::prefabName);
    return level == endlessLevels.end() ? nullptr : &*level;
}
