#include <gmock/gmock.h>
#include <set>

#include "engine/log/Log.h"
#include "framework/Stage.h"
#include "gamedata/LoadedGame.h"
#include "gamedata/kinds/EnumNames.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::SizeIs;

namespace {

TEST(StartUp, BuildsEveryTableFromTheGamesContent) {
    const LogCapture log;
    const LoadedGame game;
    EXPECT_THAT(game.progress, ElementsAre(5, 15, 30, 50, 70, 90, 100));
    EXPECT_THAT(log.texts(LogLevel::Error), IsEmpty());

    const auto& campaign = GE_GameData::getCampaignLevels();
    const auto woods = std::ranges::find(campaign, "theWoods", &GE_LevelInfo::prefabName);
    ASSERT_NE(woods, campaign.end());
    EXPECT_EQ(woods->levelDisplayName, " The Woods");
    const auto& endless = GE_GameData::getEndlessLevels();
    const auto hijack = std::ranges::find(endless, "hijack", &GE_LevelInfo::prefabName);
    ASSERT_NE(hijack, endless.end());
    EXPECT_EQ(hijack->levelDisplayName, "Perpetual Hijack");
    EXPECT_THAT(hijack->wavesForStars, ElementsAre(5, 10, 15));

    std::set<std::string> names;
    for (int draw = 0; draw < 251; ++draw) {
        const std::string name = GE_GameData::generateHeroName(ENUM_HeroClass::recon, true);
        names.insert(name.substr(name.rfind(' ')));
    }
    EXPECT_THAT(names, SizeIs(251)) << "unique surnames must not repeat before all had their turn";

    for (const HeroClass& heroClass : heroClasses()) {
        EXPECT_THAT(GE_GameData::getClassDescription(heroClass.id), Not(IsEmpty()));
        EXPECT_THAT(GE_GameData::getClassEncyclopediaExtra(heroClass.id), HasSubstr("\n- "));
        EXPECT_THAT(GE_GameData::getAbilitiesListByClass(heroClass.id), testing::Contains(heroClass.firstAbility));
        EXPECT_THAT(GE_GameData::GetArmourList(heroClass.id), SizeIs(8));
        EXPECT_EQ(GE_GameData::GetArmourList(heroClass.id)[0], std::string(heroClass.name) + "Armour_default");
    }
    EXPECT_EQ(GE_GameData::GetWeaponList(ENUM_HeroClass::scientist)[0], "wpn_pistol_magnum");

    // The numbers of a tower's upgrades name other towers of the table.
    for (const std::string_view tower : enumNames(GE_GameConst::towerArchType{})) {
        if (GE_GameData::getTowerDisplayName(GE_GameData::getTowerType(tower)).empty()) continue;
        EXPECT_GT(GE_GameData::getFloatValForTower(tower, "health"), 0.0f) << tower;
        for (const auto link : {"transformLinkA", "transformLinkB", "transformLinkC"}) {
            const std::string other = GE_GameData::getStringValForTower(tower, link);
            if (other.empty()) continue;
            EXPECT_THAT(GE_GameData::getStringValForTower(other, "buildName"), Not(IsEmpty()));
        }
    }
    EXPECT_EQ(GE_GameData::GetTowerAtTechLevel(1), GE_GameConst::towerArchType::gatling);
    EXPECT_EQ(GE_GameData::GetTowerAtTechLevel(0), GE_GameConst::towerArchType::NONE);
}

TEST(StartUp, TheSettingsDecideWhetherTheCompanyShowsItsTrademark) {
    const std::string before = "REVURIZA", after = " is excited to announce";
    for (const bool withoutSign : {true, false}) {
        GE_Settings::useTM = withoutSign;
        const LoadedGame game;
        EXPECT_THAT(GE_GameData::getCampaignLevels()[2].bulletinMessage,
                    testing::StartsWith(before + (withoutSign ? "" : "™") + after));
    }
}

std::string towerRow(std::string_view type, std::string_view attributes) {
    return fmt::format("<tower type=\"{}\" {}/>", type, attributes);
}

TEST(StartUp, ABrokenTowerTableEndsItWithAMessage) {
    const struct {
        std::string towers;
        std::string message;
    } cases[] = {
        {"", "no towers"},
        {towerRow("rocket", "cost=\"cheap\""), "data/gamedata:1: cost of rocket can't be \"cheap\""},
        {towerRow("rocket", "") + towerRow("rocket", ""), "rocket is listed twice"},
        {"missing", "failed to find asset: data/gamedata"},
    };
    for (const auto& [towers, message] : cases) {
        const LogCapture log;
        const TestContent content;
        content.write("data/heroNames.xml", "<heroNames/>");
        if (towers != "missing") content.write("data/gamedata.xml", "<gamedata>" + towers + "</gamedata>");
        const LoadedGame game(content.folder());
        EXPECT_THAT(game.failure, HasSubstr(message));
        EXPECT_EQ(game.progress.back(), 15);
    }
}

TEST(StartUp, AMisspeltValueOfATowerIsAnErrorAndReadsAsNothing) {
    const LogCapture log;
    const TestContent content;
    content.write("data/heroNames.xml", "<heroNames/>");
    content.write("data/gamedata.xml",
                  "<gamedata>" + towerRow("rocket", "cost=\"12.5\" costIncc=\"2\"") + "</gamedata>");
    const LoadedGame game(content.folder());
    EXPECT_TRUE(log.has("data/gamedata:1: gamedata xml is missing costInc for rocket"));
    EXPECT_TRUE(log.has("data/gamedata:1: towers have no costIncc, but rocket does"));
    EXPECT_EQ(GE_GameData::getFloatValForTower("rocket", "cost"), 12.5f);
    EXPECT_EQ(GE_GameData::getStringValForTower("rocket", "cost"), "12.5");
    EXPECT_EQ(GE_GameData::getFloatValForTower("rocket", "costInc"), 0.0f);
    for (const auto notANumber : {"csot", "icon"}) {
        EXPECT_EQ(GE_GameData::getFloatValForTower("rocket", notANumber), 0.0f);
        EXPECT_TRUE(log.has(fmt::format("key not found ({})", notANumber)));
    }
    EXPECT_EQ(GE_GameData::getStringValForTower("cannon", "buildName"), "");
}

}  // namespace
