// A campaign of one mission in a dimension of fish, with round numbers: its first wave has 12000 health, its last
// 24000.
#pragma once

#include <optional>

#include "Workshop.h"
#include "bake/Missions.h"

// The constructor writes all the tables a mission refers to and then reads them, so a test has to
// supply only the waves. Each test gets a folder of its own from Workshop.
class SmallCampaign : public Workshop {
public:
    SmallCampaign() {
        // With growth and acceleration at 0, nothing but lastWave="2" lies between the first
        // wave's 12000 and the last one's 24000. Most other factors are 1 or 0, so that they drop
        // out of the sums.
        write("balance.xml", R"(<balance>
  <enemies health="1000" money="10" moneyGrowth="1" damagePerSecond="10" damageGrowth="1"/>
  <towers price="100" pricePerLevel="1" upgradeValue="1" damagePerMoney="1" healthPerMoney="1" resistance="0"
    rangePerLevel="0" ratePerLevel="0"/>
  <heroes weaponDamage="1"/>
  <campaign firstWave="12000" growth="0" acceleration="0" lastWave="2" lastWaveGrowth="0" startingMoney="200"
    startingMoneyPerMission="0" firstDelay="20" delay="10" leadOut="30"/>
  <endless firstWave="1" growth="0.5" acceleration="0" startingMoney="2" longestWave="60" longestWaveGrowth="1"/>
  <character name="march" strength="1" seconds="24" bursts="0" towerHalt="1" heroHalt="2" temper="30"/>
  <character name="swarm" strength="0.5" seconds="30" bursts="2" towerHalt="0" heroHalt="0" temper="30"/>
</balance>)");
        // Each enemy stands for one case: the gull flies, the whale brings two cod, the kraken is
        // a boss that needs a hole, the squid is a boss that needs nothing, and the ghost belongs
        // to another world than the map.
        write("enemies.xml", R"(<enemies>
  <enemy name="cod" title="Cod" world="sea" toughness="1" speed="50" description=""/>
  <enemy name="gull" title="Gull" world="sea" toughness="2" speed="50" flies="yes" description=""/>
  <enemy name="whale" title="Whale" world="sea" toughness="4" speed="50" brings="cod" broughtCount="2" description=""/>
  <enemy name="kraken" title="Kraken" world="sea" toughness="100" speed="0" boss="yes" needs="hole" description=""/>
  <enemy name="squid" title="Squid" world="sea" toughness="100" speed="0" boss="yes" description=""/>
  <enemy name="ghost" title="Ghost" world="attic" toughness="1" speed="50" description=""/>
</enemies>)");
        // Two ways on the ground and one for flight that is half as long, and one tower that waits
        // beside one that doesn't.
        write("missions/maps.xml", R"(<maps>
  <map name="beach" world="sea" ground="small2x2" buildPoints="3">
    <path id="0" from="north" length="2000"/>
    <path id="1" from="south" length="2000"/>
    <path id="2" from="above" length="1000" flight="yes"/>
    <tower name="reserve" waits="yes"/>
    <tower name="shown"/>
  </map>
</maps>)");
        // openHole needs the same "hole" as the kraken, so the two go together.
        write("missions/script.xml", R"(<script>
  <event name="clearMarkers"/>
  <event name="openHole" needs="hole"/>
  <condition name="allEnemiesDead"/>
</script>)");
        // The one map serves both lists, which makes it number 0 in each. Its name is also the
        // beginning of the mission files' names.
        write("data/levels.xml", R"(<levels><campaign map="beach"/><endless map="beach"/></levels>)");
        write("missions/beach_endless.xml", R"(<endless like="0"><path id="0"><send enemy="cod"/></path></endless>)");
        // This comes last because the tables are read from the files written above.
        tables.emplace(sources());
    }

    // The mission's file has `waves` from its second line on.
    bake::Mission mission(const std::string& waves) const {
        write("missions/beach_normal.xml", "<mission>\n" + waves + "\n</mission>");
        return bake::readMission(sources() / "missions/beach_normal.xml", 0, *tables);
    }

    // Optional only because the files must exist before it can be made. It is filled as soon as
    // the constructor is done.
    std::optional<bake::MissionTables> tables;
};
