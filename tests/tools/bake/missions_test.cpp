/*
 * Turns short mission sources into missions through SmallCampaign and checks both the numbers
 * worked out for each wave and the messages for mistakes. Most tests take one of two paths:
 * campaign.mission parses a piece of XML in memory terms, or a file is written into the campaign's
 * sources and then planned, checked or read from there. A mistake arrives as an exception whose
 * text names file and line. The later tests look at level files, at the XML that the battle reads
 * and at the budgets of endless missions.
 */
#include <gmock/gmock.h>
#include <map>
#include <pugixml.hpp>
#include <set>

#include "SmallCampaign.h"

using namespace bake;
using testing::HasSubstr;

namespace {

// The expected counts follow from a wave's health divided by that of an enemy. A cod is worth
// 1000, so 12000 make twelve; a gull is worth 2000, so its 6000 make three.
TEST(Missions, SendEnemiesWorthTheHealthOfTheirWave) {
    const SmallCampaign campaign;
    // A send with two paths becomes two events, which is why the gull of the second wave is event
    // 2. In the third wave <then/> makes no event of its own but raises the group of what follows
    // from 0 to 1.
    const Mission mission = campaign.mission(R"(
        <wave as="march"><send enemy="cod"/></wave>
        <wave as="march"><send enemy="cod" share="2" path="0 1"/><send enemy="gull" path="2"/></wave>
        <wave as="swarm"><send enemy="whale"/><then/><send enemy="squid" count="1"/><send enemy="cod" after="3"/></wave>)");

    // In the second wave the cods have two of three shares, 12000, split into 6000 for each path.
    // In the third, the 12000 left after halving go equally to whale and cods, 6000 each; the
    // squid has a count of its own and takes nothing from them.
    const struct {
        size_t wave, event;
        std::string enemy;
        int path, count, phase;
    } expected[] = {
        {0, 0, "cod", 0, 12, 0},                                                    // 12000 in all
        {1, 0, "cod", 0, 6, 0},   {1, 1, "cod", 1, 6, 0}, {1, 2, "gull", 2, 3, 0},  // 18000 in three shares
        {2, 0, "whale", 0, 1, 0},  // 24000, halved by its character: 6000 for a whale with its two cods
        {2, 1, "squid", 0, 1, 1},  // comes on top
        {2, 2, "cod", 0, 6, 1},
    };
    // at() throws if a wave or an event is missing, and the assertion on the enemy comes before
    // its name is read through the pointer.
    for (const auto& row : expected) {
        SCOPED_TRACE(testing::Message() << "wave " << row.wave << ", event " << row.event);
        const WaveEvent& event = mission.waves.at(row.wave).events.at(row.event);
        ASSERT_TRUE(event.enemy);
        EXPECT_EQ(event.enemy->name, row.enemy);
        EXPECT_EQ(event.path, row.path);
        EXPECT_EQ(event.count, row.count);
        EXPECT_EQ(event.group, row.phase);
    }

    const WaveEvent& march = mission.waves[0].events[0];
    EXPECT_EQ(march.emitEvery, 2) << "twelve enemies in 24 seconds";
    // Index 2 is the cods after the squid: six of them in clusters of three make the two bursts.
    // The gap between bursts must be far longer than the pause between two enemies, or they would
    // run together as one stream.
    const WaveEvent& swarm = mission.waves[2].events[2];
    EXPECT_EQ(swarm.cluster, 3) << "two bursts";
    EXPECT_GT(swarm.clusterGap, 10 * swarm.emitEvery);
}

TEST(Missions, MistakesNameTheLineAndWhatWasExpected) {
    const SmallCampaign campaign;
    const struct {
        std::string waves, mistake;
    } cases[] = {
        {"<wave as='march'><send enemy='code'/></wave>", "2: there is no enemy called \"code\"; expected cod, gull"},
        {"<wave as='march'>\n<send enemy='cod' path='3'/></wave>", "3: the map beach has no path 3; expected 0 to 2"},
        {"<wave as='march'><send enemy='cod' path='2'/></wave>", "2: path 2 of beach is for flyers"},
        {"<wave as='march'><send enemy='cod' path='north'/></wave>", "2: expected whole numbers in path"},
        {"<wave as='march'><send enemy='ghost'/></wave>", "2: \"ghost\" comes from the world attic"},
        {"<wave as='march'><send enemy='kraken' count='1'/></wave>",
         "2: \"kraken\" needs a place or tower called \"hole\""},
        {"<wave as='march'><send enemy='squid'/></wave>", "2: expected how many"},
        {"<wave as='march'><send enemy='cod' count='-3'/></wave>", "2: expected a count from 1 up"},
        {"<wave as='march' strength='0.2'><send enemy='whale'/></wave>", "2: a whale takes 6000 damage, but its share"},
        {"<wave as='march' strength='9'><send enemy='cod'/></wave>", "2: 108 enemies are too many"},
        {"<wave as='stroll'><send enemy='cod'/></wave>", "2: no wave comes as \"stroll\"; expected march or swarm"},
        {"<wave as='march'><event name='openDoor'/></wave>", "2: script.xml lists no event \"openDoor\""},
        {"<wave as='march'><event name='openHole'/></wave>", "2: \"openHole\" needs a place or tower"},
        {"<wave as='march'><wait for='Godot'/></wave>", "2: script.xml lists no condition \"Godot\""},
        {"<wave as='march'><deploy tower='other'/></wave>", "2: the map beach has no tower called \"other\""},
        {"<wave as='march'><deploy tower='shown'/></wave>", "2: \"shown\" doesn't wait"},
        {"<wave as='march'><send enemy='cod'/><then/>\n<say text='Late'/></wave>",
         "3: expected <say> before the first <then/>"},
        {"<wave as='march'><send enemy='cod' pth='1'/></wave>", "2: <send> has no attribute \"pth\""},
        {"<wave as='march'><sned enemy='cod'/></wave>", "2: expected <send>"},
        {"<wafe as='march'/>\n<wave as='march'/>", "2: nothing called <wafe>"},
        {"", "1: expected a <wave>"},
    };
    for (const auto& [waves, mistake] : cases) {
        SCOPED_TRACE(waves);
        try {
            // Reaching the next line means that nothing was thrown, so a mistake that slips
            // through counts as a failure too.
            campaign.mission(waves);
            ADD_FAILURE() << "accepted";
        } catch (const SourceError& error) {
            EXPECT_THAT(error.what(), HasSubstr("missions/beach_normal.xml:" + mistake));
        }
    }
}

// The steps build on each other, since files written to the campaign stay there. First the mission
// is missing, then all is well, then a mission has no level, and last a level file has no map.
TEST(Missions, EveryLevelHasOneAndEveryOneHasALevel) {
    const SmallCampaign campaign;
    // Plans afresh at each call, so that files written since the last one are seen. The jobs stop
    // at the first that throws and its message is returned; an empty string means that all of them
    // ran.
    const auto bakeAll = [&] {
        Plan plan(campaign.sources(), campaign.output());
        planMissions(plan);
        try {
            for (const Job& job : plan.jobs) job.run();
        } catch (const std::runtime_error& error) {
            return std::string(error.what());
        }
        return std::string();
    };
    EXPECT_THAT(bakeAll(), HasSubstr("beach_normal.xml: data/levels.xml plays it"));
    campaign.write("missions/beach_normal.xml", "<mission><wave as='march'><send enemy='cod'/></wave></mission>");
    EXPECT_EQ(bakeAll(), "");
    campaign.write("missions/beech_normal.xml", "<mission><wave as='march'><send enemy='cod'/></wave></mission>");
    EXPECT_THAT(bakeAll(), HasSubstr("beech_normal.xml: no level"));
    // The mission beech_normal.xml is still there, so the complaint about the level file has to
    // come before the one about the mission.
    campaign.write("Levels/sea/beech.xml", "<object/>");
    EXPECT_THAT(bakeAll(), HasSubstr("beech.xml: expected a map called \"beech\""));
}

TEST(Levels, OfferWhatMissionsCountOn) {
    const SmallCampaign campaign;
    const std::string paths =
        "<GE_EditorWayPoint pathID='0'/><GE_EditorWayPoint pathID='1'/><GE_EditorWayPoint pathID='2'/>";
    // Two towers with opposite demands: "reserve" has to wait for its deployment, and "shown" has
    // to exist. A placement without deployedByDefault counts as one that doesn't wait, as the
    // fifth case shows.
    const std::string reserve = "<GE_TowerPlacement identifierName='reserve' deployedByDefault='false'/>";
    const std::string shown = "<GE_TowerPlacement identifierName='shown'/>";
    // In the second case the first complaint is about path 1, so a waypoint without a pathID
    // counts for path 0. The last case shows that a tower without a name may not wait either.
    const struct {
        std::string content, mistake;
    } cases[] = {
        {paths + reserve + shown, ""},
        {reserve + shown + "<GE_EditorWayPoint/><object name='deep'><GE_EditorWayPoint pathID='2'/></object>",
         "1: expected waypoints for path 1"},
        {paths + reserve + shown + "\n<GE_EditorWayPoint pathID='3'/>", "2: missions know the paths 0 to 2"},
        {paths + reserve, "1: expected a place or tower called \"shown\""},
        {paths + shown + "\n<GE_TowerPlacement identifierName='reserve'/>", "2: the tower \"reserve\" must wait"},
        {paths + reserve + shown + "<GE_TowerPlacement deployedByDefault='false'/>", "1: the tower \"\" must not wait"},
    };
    for (const auto& [content, mistake] : cases) {
        SCOPED_TRACE(content);
        campaign.write("Levels/sea/beach.xml", "<object name='beach'>" + content + "</object>");
        std::string said;
        try {
            checkLevel(campaign.sources() / "Levels/sea/beach.xml", campaign.tables->maps.front());
        } catch (const SourceError& error) {
            said = error.what();
        }
        // Every text contains the empty string, so HasSubstr alone would let any complaint pass in
        // the first case. Comparing emptiness closes that gap.
        EXPECT_EQ(said.empty(), mistake.empty()) << said;
        EXPECT_THAT(said, HasSubstr(mistake));
    }
}

// The battle asks for these on every element, and complains about each that is missing.
TEST(Missions, HaveEveryAttributeThatTheBattleReads) {
    const std::set<std::string> step = {"type", "initialDelay", "duration", "waitBeforeProceed"};
    // The sets are compared for equality, so an attribute too many fails as well as one too few.
    const std::map<std::string, std::set<std::string>> expected = {
        {"spawn",
         {"type", "path", "unitCount", "initialDelay", "emitEvery", "cluster", "clusterGap", "spawnGroup", "tAgg",
          "hAgg", "temper"}},
        {"msg", step},
        {"engineEvent", step},
        {"customDeploy", step},
        {"waitCondition", {"type"}},
        {"lesson", {"type", "lesson", "duration"}},
        {"clearMessages", {"type"}},
    };
    const auto attributes = [](pugi::xml_node node) {
        std::set<std::string> names;
        for (const pugi::xml_attribute attribute : node.attributes()) names.insert(attribute.name());
        return names;
    };

    const SmallCampaign campaign;
    // This wave has to bring out all seven kinds listed above. Nothing in it asks for
    // clearMessages; baking adds that by itself.
    const Mission mission = campaign.mission(R"(
        <wave as="march">
          <say text="Careful: they bite"/><event name="clearMarkers"/><deploy tower="reserve"/><wait for="allEnemiesDead"/>
          <lesson event="clearMarkers" say="Breathe" until="allEnemiesDead"/>
          <send enemy="cod"/>
        </wave>)");
    pugi::xml_document document;
    ASSERT_TRUE(document.load_string(missionXml(mission).c_str()));
    EXPECT_EQ(attributes(document.child("mission")), std::set<std::string>{"startingCash"});
    const pugi::xml_node wave = document.child("mission").child("wave");
    // The inner parentheses keep the macro from taking the commas between the braces for the ends
    // of its arguments.
    EXPECT_EQ(attributes(wave), (std::set<std::string>{"initialDelay", "leadOut", "tag"}));
    std::set<std::string> met;
    for (const pugi::xml_node event : wave.children()) {
        const std::string type = event.attribute("type").value();
        // A lesson is known by its attribute, which must be looked at before the type. For the
        // others the kind is the text up to the first colon: "msg:Careful: they bite" gives "msg",
        // and a type without a colon is taken whole.
        const std::string kind = event.attribute("lesson") ? "lesson" : type.substr(0, type.find(':'));
        ASSERT_TRUE(expected.contains(kind)) << type;
        EXPECT_EQ(attributes(event), expected.at(kind)) << type;
        met.insert(kind);
    }
    // Without this, a kind that never turned up in the wave would go unchecked and unnoticed.
    EXPECT_EQ(met.size(), expected.size());
    EXPECT_STREQ(wave.first_child().attribute("type").value(), "msg:Careful: they bite");
}

TEST(EndlessMissions, SpendTheirBudgetOnWhatIsDue) {
    const SmallCampaign campaign;
    campaign.write("missions/beach_endless.xml", R"(<endless like="0">
      <path id="0" share="2"><send enemy="cod"/><send enemy="whale" from="4" every="3"/></path>
      <path id="2"><send enemy="gull" together="3"/></path>
    </endless>)");
    const EndlessMission mission =
        readEndlessMission(campaign.sources() / "missions/beach_endless.xml", 0, *campaign.tables);
    // Path 0 has two of the three shares: 8000 of 12000, which at 500 a point is 16. Each wave
    // adds half of that first budget, so the third wave, index 2, has 16 + 8 + 8 = 32.
    const EndlessPath& road = mission.paths.at(0);
    EXPECT_EQ(road.budget(0), 16) << "two thirds of 12000, at 500 a point";
    EXPECT_EQ(road.budget(2), 32) << "half as much more with every wave";

    const EndlessUnit& whale = road.units.at(1);
    // A whale with its cods is worth 6000, and 6000 / 500 = 12.
    EXPECT_EQ(whale.cost, 12);
    // Waves count from 0 here but from 1 in the source, so from="4" is index 3, and every="3" then
    // gives 3, 6 and 9.
    for (int wave = 3; wave < 12; ++wave)
        EXPECT_EQ((wave + whale.waveModOffset) % whale.waveMod == 0, wave % 3 == 0) << "wave " << wave + 1;
    for (const int wave : {3, 9, 18}) {
        // The limit grows in fractions from the whale's first wave and is cut down to a whole
        // number. It must allow at least one whale but no more than the path can pay for: a budget
        // of 40 would stand three at 12 each.
        const int most = static_cast<int>(whale.maxPerWave + whale.maxPerWaveInc * (wave - whale.minWave));
        EXPECT_GE(most, 1);
        EXPECT_LE(most * whale.cost, road.budget(wave)) << "wave " << wave + 1;
    }
}

}  // namespace
