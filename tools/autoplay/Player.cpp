/*
 * Plays a battle in short thoughts. Each think first obeys the tutorial if it waits for something;
 * otherwise it builds, unless towers are left out, and then leads the heroes. make chooses the
 * character: Beginner acts by chance and saves for a wish, Careful scores every possible purchase
 * and posts his heroes, and Learner holds one of each and hands his thoughts to either. Units and
 * money are read afresh from the game in each thought, so hardly anything is remembered between
 * them.
 */
#include "Player.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <functional>
#include <string>
#include <vector>

#include "Abilities.h"
#include "battle/core/heroes/GE_BaseActiveAbility.h"
#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/core/managers/GE_SubSys_MissionManager.h"
#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/towers/GE_BaseTower.h"
#include "battle/core/units/GE_BaseEnemy.h"
#include "battle/core/units/GE_RevuRizaHQ.h"
#include "battle/map/GE_GameMap.h"
#include "battle/map/TowerOrders.h"
#include "engine/input/Input.h"
#include "framework/tools/MathLib.h"
#include "gamedata/kinds/TowerTable.h"

namespace {

GE_GameMap& map() { return *GE_GameMap::instance(); }
GE_SubSys_UnitManager& units() { return *GE_SubSys_UnitManager::instance(); }
Vec3 placeOf(const GE_BaseUnit& unit) { return unit.object().position(); }

// Free building places are towers too, only without an installation. The pointers are meant for
// the present thought; every call collects them again, so a tower just built shows up at once.
std::vector<GE_BaseTower*> towersThat(const std::function<bool(const GE_BaseTower&)>& suits) {
    std::vector<GE_BaseTower*> towers;
    for (const Ref<GE_BaseUnit>& unit : units().getTowers())
        if (GE_BaseTower* tower = unit ? unit->asTower() : nullptr)
            if (!tower->isHQTower && !tower->pendingDeployment && tower->object().isActive() && suits(*tower))
                towers.push_back(tower);
    return towers;
}
std::vector<GE_BaseTower*> freePlaces() {
    return towersThat([](const GE_BaseTower& tower) { return !tower.hasInstallation(); });
}
std::vector<GE_BaseTower*> standingTowers() {
    return towersThat([](const GE_BaseTower& tower) { return tower.hasInstallation(); });
}

std::vector<std::string> kindsToBuild(const Omissions& without) {
    // Without variety it is always this one kind, and nobody asks whether it is unlocked.
    if (without.variety) return {"gatling"};
    std::vector<std::string> names;
    for (const TowerKind& kind : TowerTable::towerKinds())
        if (kind.canBeBuilt() && TowerOrders::isUnlocked(kind.id)) names.push_back(kind.id);
    return names;
}

// A gun against most that comes; the others heal, or watch the sky.
bool isGun(std::string_view kind) { return kind != "healthGun" && kind != "shieldEmitter" && kind != "AABattery"; }

std::vector<GE_BaseHero*> livingHeroes() {
    std::vector<GE_BaseHero*> heroes;
    for (const Ref<GE_BaseUnit>& unit : units().getHeroes())
        if (GE_BaseHero* hero = unit ? unit->asHero() : nullptr)
            if (!hero->isDead()) heroes.push_back(hero);
    return heroes;
}

template <class Item>
Item* anyOf(const std::vector<Item*>& items) {
    // Null for an empty list, which callers use as their sign that there is nothing to do.
    return items.empty() ? nullptr : items[static_cast<size_t>(Random::below(std::ssize(items)))];
}

// Where his weapon reaches it, and on dry land.
Vec3 standBefore(const GE_BaseUnit& boss, const GE_BaseHero& hero) {
    const float range = hero.attackRadius();
    // Stays 15 percent inside the reach. A range of 300 and an extension of 70000 give a root of
    // 400 and so a distance of 340.
    const float distance = 0.85f * std::sqrt(range * range + std::max(boss.targettableSqrRangeExtendModifier, 0.0f));
    const Vec3 way = placeOf(hero) - placeOf(boss);
    // Seen from the boss towards the hero, so the first post tried is the one on his own side of
    // the circle.
    const float direction = std::atan2(way.z, way.x);
    // In radians, to both sides in turn and ever farther round, up to nearly the opposite side.
    // The first valid post wins, which keeps the way short.
    for (const float turn : {0.0f, 0.5f, -0.5f, 1.0f, -1.0f, 1.6f, -1.6f, 2.4f, -2.4f, 3.1f}) {
        const Vec3 post = placeOf(boss) + MathLib::radiansToXZVector3(direction + turn, distance);
        if (units().validateTargetMovePosition(post, &hero)) return post;
    }
    // No post is valid, so he is told to stay where he is.
    return placeOf(hero);
}

void armUltratower() {
    for (GE_BaseHero* hero : livingHeroes())
        for (const Ref<GE_BaseActiveAbility>& ability : hero->getActiveAbilities())
            if (ability && ability->skillName == "ultratower" && !ability->activeEffectIsPrepped)
                units().prepAbility(*ability, false);
}

// The tutorial waits until the player has done what it teaches.
struct Lesson {
    std::string_view condition;
    // Called in every thought for as long as the mission waits, so it must bear being repeated.
    void (*follow)();
};
constexpr auto lessons = std::to_array<Lesson>({
    {"tutorialCondition_A",
     [] {
         // Selects him only if he isn't selected yet, because this runs again and again.
         if (GE_BaseHero* hero = units().getHero(0); hero && !hero->isSelected) units().selectUnit(*hero, true);
     }},
    {"tutorialCondition_B",
     [] {
         if (GE_BaseHero* hero = units().getHero(0)) hero->setTargetPosition(map().getPositionOfNamedNode("A"));
     }},
    {"tutorialCondition_camControl",
     [] {
         const Vec2 from(500.0f, 300.0f), to(620.0f, 300.0f);
         // A whole drag of 120 to the right within one thought. It must end with Ended, or the
         // finger would stay down.
         Input::reportTouch(0, from, TouchPhase::Began);
         Input::reportTouch(0, to, TouchPhase::Moved);
         Input::reportTouch(0, to, TouchPhase::Ended);
     }},
    {"tutorialCondition_E",
     [] {
         const auto broken = towersThat([](const GE_BaseTower& tower) { return tower.getHealthP() < 0.96f; });
         if (GE_BaseHero* hero = units().getHero(0); hero && !broken.empty())
             hero->setTargetPosition(placeOf(*broken.front()) + Vec3(0.0f, 0.0f, 120.0f));
     }},
    {"tutorialCondition_towerA_hasInstallation",
     [] {
         for (GE_BaseTower* place : freePlaces()) TowerOrders::build(*place, "gatling");
     }},
    {"tutorialCondition_F", armUltratower},
    {"tutorialCondition_G",
     [] {
         // Arming comes first, since the next line asks for the prepared ability. useAbility
         // clears it again afterwards, so the next thought has to arm anew.
         armUltratower();
         GE_BaseActiveAbility* ability = units().getPreppedAbility();
         if (GE_BaseTower* tower = anyOf(standingTowers()); tower && ability) useAbility(*ability, placeOf(*tower));
     }},
});

class Idle : public Player {};

// Leaves nearly everything to chance: place, kind, wish and which hero goes. What he has set his
// heart on stays in fancy and wish until he can pay.
class Beginner : public Player {
    void build() override {
        // Goes on until the places or the money run out. Repairs and upgrades below are reached
        // only when no place is free.
        for (GE_BaseTower* place = anyOf(freePlaces()); place; place = anyOf(freePlaces())) {
            if (fancy.empty()) {
                const std::vector<std::string> kinds = kindsToBuild(without);
                fancy = kinds[static_cast<size_t>(Random::below(std::ssize(kinds)))];
            }
            // Leaves with fancy still set, so next time he wants the same kind. Returning when the
            // order fails also keeps the loop from going round forever.
            if (place->getBuildCostForTowerName(fancy) > money() || !TowerOrders::build(*place, fancy)) return;
            fancy.clear();
        }
        for (GE_BaseTower* tower : standingTowers())
            if (tower->isDisabled()) TowerOrders::repair(*tower);
        if (!without.upgrades) tryOtherButtons();
    }

    // Everything is full: then he sets his heart on something, and saves for it.
    void tryOtherButtons() {
        GE_BaseTower* tower = wish.tower ? wish.tower.get() : anyOf(standingTowers());
        if (!tower) return;
        // Path 0 is a plain upgrade, 1 and 2 are transformations. A specialized tower can only get
        // path 0.
        if (!wish.tower) wish = {*tower, without.variety || tower->hasSpecialization() ? 0 : Random::below(3)};
        // For a plain upgrade the cost is asked for with -1. If money is short, the wish stays and
        // he saves.
        if (tower->getUpgradeCost(wish.path > 0 ? wish.path : -1) > money()) return;
        if (wish.path == 0)
            TowerOrders::upgrade(*tower);
        else if (isGun(tower->getTransormationIDByPathNum(wish.path)))
            TowerOrders::transform(*tower, wish.path);
        wish = {};
    }

    // His abilities come to his mind when somebody stands at the HQ. Once it gets quiet, he goes to see who is left.
    void lead() override {
        if (!without.abilities && isAlarmed())
            for (const GE_BaseHero* hero : livingHeroes()) useAbilities(*hero);
        constexpr size_t quiet = 4;
        const UnitList& enemies = units().getEnemies();
        // Only with one to four enemies left does he send somebody.
        if (without.orders || enemies.empty() || enemies.size() > quiet) return;
        const GE_BaseUnit& enemy = *enemies[static_cast<size_t>(Random::below(std::ssize(enemies)))];
        if (GE_BaseHero* hero = anyOf(livingHeroes()); hero && enemy.isValidAggressionTarget())
            hero->setTargetPosition(standBefore(enemy, *hero));
    }

    static bool isAlarmed() {
        constexpr float close = 500.0f;
        const GE_RevuRizaHQ* hq = units().getHQ();
        return hq && std::ranges::any_of(units().getEnemies(), [&](const Ref<GE_BaseUnit>& enemy) {
                   // Unlike the other searches, this one also counts cloaked enemies.
                   return enemy && !enemy->isDead() && glm::distance(placeOf(*enemy), placeOf(*hq)) < close;
               });
    }

    static float money() { return static_cast<float>(map().buildMoney()); }

    std::string fancy;  // the kind that he will build next
    struct Wish {
        Ref<GE_BaseTower> tower;
        int path = 0;  // 0: the same tower, but higher
    } wish;
};

// Makes at most one purchase in a thought, the one with the highest worth, but repairs as many
// towers as need it.
class Careful : public Player {
    void build() override {
        // Comes before the money is read, so that whatever the repairs cost is already gone.
        repairTheHurt();
        const float money = static_cast<float>(map().buildMoney());
        Plan best;
        // Plans are compared whether or not he can pay them now; the price is held against his
        // money only at the end.
        for (GE_BaseTower* place : freePlaces())
            for (const std::string& kind : kindsToBuild(without))
                consider(best, {place, Work::Build, 0, kind, place->getBuildCostForTowerName(kind)});
        for (GE_BaseTower* tower : standingTowers()) {
            if (tower->isDisabled() || without.upgrades) continue;
            if (!tower->atMaxLevel())
                consider(best, {tower, Work::Upgrade, 0, tower->towerIDName, tower->getUpgradeCost(-1)});
            if (tower->hasSpecialization() || without.variety) continue;
            const TowerKind& now = *TowerTable::towerKindNamed(tower->towerIDName);
            // Path 1 leads to transformLinkB and path 2 to transformLinkC. The cost and the order
            // use the same number, so they must stay paired.
            for (const int path : {1, 2}) {
                const std::string& kind = path == 1 ? now.transformLinkB : now.transformLinkC;
                if (!kind.empty() && TowerOrders::isUnlocked(kind))
                    consider(best, {tower, Work::Transform, path, kind, tower->getUpgradeCost(path)});
            }
        }
        // He buys nothing else in the meantime, even if a cheaper plan is within his means.
        if (!best.tower || best.price > money) return;  // he saves for it
        switch (best.work) {
            case Work::Build: TowerOrders::build(*best.tower, best.kind); break;
            case Work::Upgrade: TowerOrders::upgrade(*best.tower); break;
            case Work::Transform: TowerOrders::transform(*best.tower, best.path); break;
        }
    }

    void lead() override {
        const GE_RevuRizaHQ* hq = units().getHQ();
        // Threats and posts are measured from the HQ, so without one there is nothing to decide.
        if (!hq) return;
        const GE_BaseUnit* threat = nearestThreat(*hq);
        const GE_BaseUnit* quarry = bossToHunt(*hq, threat);
        // Heroes too hurt for the hunt then take their posts with regard to the boss as well.
        if (quarry) threat = quarry;
        float side = -1.0f;
        for (GE_BaseHero* hero : livingHeroes()) {
            const bool isFit = hero->getHealthP() > 0.4f;
            // The side grows only for heroes who take a post here, not for hunters. Three of them
            // get -1, 0 and 1, which is 110 to one side, the middle and 110 to the other.
            const Vec3 post = quarry && isFit ? standBefore(*quarry, *hero) : postOf(*hero, *hq, threat, side++);
            constexpr float closeEnough = 250.0f;
            // Compares with the place he was last sent to, not with where he stands. Small moves
            // of the threat therefore don't bring a new order in each thought.
            if (!without.orders && glm::distance(hero->targetPosition(), post) > closeEnough &&
                units().validateTargetMovePosition(post, hero))
                hero->setTargetPosition(post);
            if (!without.abilities) useAbilities(*hero);
        }
    }

    enum class Work { Build, Upgrade, Transform };
    // The empty plan has no tower and worth 0, so a plan must be worth more than nothing to
    // replace it.
    struct Plan {
        GE_BaseTower* tower = nullptr;
        Work work{};
        int path = 0;
        std::string kind;
        float price = 0.0f;
        float worth = 0.0f;
    };

    // Damage for its price, where enemies pass by, and not too much of the same.
    static void consider(Plan& best, Plan plan) {
        const TowerKind& kind = *TowerTable::towerKindNamed(plan.kind);
        // An upgrade is judged by the next level; a new or transformed tower by level 1.
        const int level = plan.work == Work::Upgrade ? plan.tower->getCurrentLevel() + 1 : 1;
        float gain = strength(kind, level);
        // Only what is gained over the present tower counts. A transformation that would be weaker
        // gets a negative worth and never wins.
        if (plan.work != Work::Build)
            gain -= strength(*TowerTable::towerKindNamed(plan.tower->towerIDName), plan.tower->getCurrentLevel());
        int alike = 0;
        for (const GE_BaseTower* other : standingTowers()) alike += other->towerIDName == plan.kind;
        // With two of a kind standing, a third counts for 0.75 * 0.75 = 0.5625. An upgrade adds no
        // tower, so it isn't marked down.
        const float variety = plan.work == Work::Upgrade ? 1.0f : std::pow(0.75f, static_cast<float>(alike));
        // Deathbeamers can't look up: three others watch the sky for each.
        const auto standing = static_cast<int>(standingTowers().size());
        // The first is allowed once four towers stand, the second once eight do.
        if (plan.kind == "disruptorchet" && plan.work != Work::Upgrade && 4 * (alike + 1) > standing) return;
        plan.worth = gain * variety * coverage(*plan.tower, kind.range) / std::max(plan.price, 1.0f);
        // On equal worth the earlier plan stays. Kinds that are no guns drop out here, upgrades
        // included.
        if (isGun(kind.id) && plan.worth > best.worth) best = plan;
    }

    // Experience: a shell that bursts hits several, and cannons that point everywhere often point at nobody.
    static float hitsPerShot(std::string_view kind) {
        if (kind == "omnicannon") return 0.5f;
        return kind == "rocket" || kind == "blamwitzer" ? 1.6f : 1.0f;
    }

    // Damage per second over a full round of firing and reloading. Ten shots at 2 a second take 5
    // seconds; with 5 more to reload, duty is 0.5, so 20 damage a shot gives 20 * 2 * 0.5 = 20 if
    // each shot hits once.
    static float strength(const TowerKind& kind, int level) {
        const auto grown = [&](float base, float more) { return base + more * static_cast<float>(level); };
        const float shots = grown(kind.magSize, kind.magSizeInc), rate = grown(kind.RPS, kind.RPSInc);
        // The floor keeps a rate of zero from dividing by zero.
        const float firing = shots / std::max(rate, 0.01f);
        const float duty = firing / (firing + grown(kind.reloadTime, kind.reloadTimeInc));
        return grown(kind.dmg, kind.dmgInc) * hitsPerShot(kind.id) * rate * duty;
    }

    // How much of the roads lies within reach. The last bends count most, and what other towers guard counts less.
    static float coverage(const GE_BaseTower& tower, float range) {
        const Vec3 place = placeOf(tower);
        const std::vector<GE_BaseTower*> guards = standingTowers();
        // Not zero, so a tower far from any road still has some worth and can be compared.
        float covered = 0.1f;
        for (const EnemyPath& way : units().getMapPaths()) {
            for (size_t i = 1; i < way->size(); ++i) {
                const Vec3 from = (*way)[i - 1].nodePosition, to = (*way)[i].nodePosition;
                const float length = glm::distance(from, to);
                constexpr float step = 120.0f;
                // Samples the road every 120: a stretch of 300 gives spots at 0, 120 and 240, and
                // its end belongs to the next stretch. A stretch without length is skipped, so the
                // division below never meets zero.
                for (float along = 0.0f; along < length; along += step) {
                    const Vec3 spot = mix(from, to, along / length);
                    if (glm::distance(spot, place) >= range) continue;
                    const auto others = std::ranges::count_if(guards, [&](const GE_BaseTower* guard) {
                        // Leaves out the tower itself, or an upgrade would count its own reach as
                        // somebody else's guard.
                        return guard != &tower && glm::distance(spot, placeOf(*guard)) < guard->attackRadius();
                    });
                    // On a road with 5 nodes the first stretch weighs 0.5 + 1/5 = 0.7 and the last
                    // 0.5 + 4/5 = 1.3. One other tower in reach halves that to 0.65.
                    covered += (0.5f + static_cast<float>(i) / static_cast<float>(way->size())) /
                               (1.0f + static_cast<float>(others));
                }
            }
        }
        return covered;
    }

    static void repairTheHurt() {
        const bool inBattle = map().hasEnemies();
        for (GE_BaseTower* tower : standingTowers())
            if (tower->isDisabled() || tower->getHealthP() < (inBattle ? 0.35f : 0.7f)) TowerOrders::repair(*tower);
    }

    static const GE_BaseUnit* nearestThreat(const GE_BaseUnit& hq) {
        const GE_BaseUnit* nearest = nullptr;
        for (const Ref<GE_BaseUnit>& enemy : units().getEnemies()) {
            if (!enemy || enemy->isDead() || enemy->isCloaked()) continue;
            const auto distance = [&](const GE_BaseUnit& unit) { return glm::distance(placeOf(unit), placeOf(hq)); };
            // Null if only dead or cloaked enemies are left, or none.
            if (!nearest || distance(*enemy) < distance(*nearest)) nearest = enemy.get();
        }
        return nearest;
    }

    // A boss may stay away from all towers. Heroes go for it while nobody else is near.
    static const GE_BaseUnit* bossToHunt(const GE_BaseUnit& hq, const GE_BaseUnit* threat) {
        constexpr float safe = 700.0f;
        for (const Ref<GE_BaseUnit>& unit : units().getEnemies()) {
            const GE_BaseEnemy* enemy = unit ? unit->asEnemy() : nullptr;
            if (!enemy || enemy->isDead() || !enemy->isBoss() || enemy->airBourne || !enemy->isValidAggressionTarget())
                continue;
            // The distance is that of the nearest threat from the HQ, not from the heroes. The
            // boss may also be that threat himself; then nobody else is nearer.
            if (!threat || threat == enemy || glm::distance(placeOf(*threat), placeOf(hq)) > safe) return enemy;
        }
        return nullptr;
    }

    // Between the HQ and whoever comes, side by side; the hurt stay behind.
    static Vec3 postOf(const GE_BaseHero& hero, const GE_BaseUnit& hq, const GE_BaseUnit* threat, float side) {
        // Height is taken out here and from the threat, so posts lie on the ground plane.
        const Vec3 home = placeOf(hq) * Vec3(1.0f, 0.0f, 1.0f);
        Vec3 direction(0.0f, 0.0f, 1.0f);
        if (threat) direction = placeOf(*threat) * Vec3(1.0f, 0.0f, 1.0f) - home;
        // A threat right at the HQ gives no usable direction, and normalizing a vector of length
        // zero would spoil the post. It then falls back on the same direction as without a threat.
        direction = glm::length(direction) > 1.0f ? glm::normalize(direction) : Vec3(0.0f, 0.0f, 1.0f);
        const Vec3 beside(direction.z, 0.0f, -direction.x);
        const float ahead = hero.getHealthP() < 0.4f ? -280.0f : 330.0f;
        // With the HQ at the origin, the threat along z and side -1, a fit hero stands at (-110,
        // 0, 330) and a hurt one at (-110, 0, -280).
        return home + direction * ahead + beside * side * 110.0f;
    }
};

// Every ten seconds chance decides whether he takes care.
class Learner : public Player {
public:
    explicit Learner(const Omissions& without)
        : beginner(make(PlayerKind::Beginner, without)), careful(make(PlayerKind::Careful, without)) {}

private:
    void lead() override {
        constexpr int thoughtsInARow = 10 * 60 / framesBetweenThoughts;
        // Thought 0 already draws, so the choice is made before it is first used. After that it
        // holds for a whole row of thoughts.
        if (thoughts++ % thoughtsInARow == 0) isCareful = Random::below(2) == 0;
        (isCareful ? careful : beginner)->think();
    }

    // Both live as long as he does, so the beginner's wish outlasts a careful spell.
    std::unique_ptr<Player> beginner, careful;
    int thoughts = 0;
    bool isCareful = false;
};

}  // namespace

std::unique_ptr<Player> Player::make(PlayerKind kind, const Omissions& without) {
    const auto player = [&]() -> std::unique_ptr<Player> {
        switch (kind) {
            case PlayerKind::Idle: return std::make_unique<Idle>();
            case PlayerKind::Beginner: return std::make_unique<Beginner>();
            case PlayerKind::Learner: return std::make_unique<Learner>(without);
            case PlayerKind::Careful: return std::make_unique<Careful>();
        }
        return nullptr;
    };
    std::unique_ptr<Player> made = player();
    // Set only after construction, so no constructor can read it. That is why Learner gets the
    // omissions as an argument, to pass on to the two players inside him.
    made->without = without;
    return made;
}

void Player::think() {
    // A lesson takes the whole thought: he neither builds nor leads while the mission waits for
    // it.
    if (followLesson()) return;
    if (!without.towers) build();
    lead();
}

// What the mission waits for stands first among its events.
bool Player::followLesson() {
    const auto& waves = GE_SubSys_MissionManager::instance()->getWaves();
    // front of an empty list is undefined, so both lists are checked before they are read.
    if (waves.empty() || waves.front().getWaveEvents().empty()) return false;
    const std::string& condition = waves.front().getWaveEvents().front()->waitCondition;
    const auto lesson = std::ranges::find(lessons, condition, &Lesson::condition);
    // A condition without a lesson is left to the mission, and he plays on as usual.
    if (lesson == lessons.end()) return false;
    lesson->follow();
    return true;
}
