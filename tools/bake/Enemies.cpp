/*
 * Turns the rows of the enemies file into enemies with finished numbers, and those into the table
 * that the game reads. The constructor derives health, reward, damage and effort from each row's
 * toughness through Balance and appends the enemy to kinds. find() searches that same list even
 * while it is being filled, so a row can build on those above it, and their order matters.
 */
#include "Enemies.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>

#include "XmlOutput.h"
#include "XmlSource.h"

namespace bake {

Enemies::Enemies(const Path& file, const Balance& balance) {
    const XmlSource source(file, "enemies");
    for (const XmlElement& row : source.root().children("enemy")) {
        Enemy enemy{.name = row.text("name"),
                    .title = row.text("title"),
                    .world = row.text("world"),
                    .description = row.text("description"),
                    .toughness = row.number("toughness"),
                    .speed = row.number("speed"),
                    .physical = row.number("physical", 1),
                    .energy = row.number("energy", 1),
                    .fire = row.number("fire", 1),
                    .shelters = row.number("shelters", 1),
                    .fury = row.number("fury", 1),
                    .flies = row.yes("flies"),
                    .isBoss = row.yes("boss"),
                    .isSent = row.yes("sent", true),
                    .brings = row.text("brings", ""),
                    .broughtCount = row.whole("broughtCount", 0),
                    .neededPlaces = row.words("needs")};
        // The enemy itself isn't in kinds yet, so a hit can only be an earlier row.
        if (find(enemy.name)) row.fail(fmt::format("\"{}\" stands here a second time", enemy.name));
        // Shelters lower the health but not the effort below. With a base health of 100, toughness
        // 5 and 3 shelters, health is 166.67, rounded to 167, while effort starts at 500.
        enemy.health = static_cast<int>(rounded(balance.enemies.health * enemy.toughness / enemy.shelters));
        enemy.killMoney = balance.killMoney(enemy.toughness);
        // Fury scales a number that is already whole, and the result is rounded again: 7 with a
        // fury of 1.5 gives 11.
        enemy.damagePerSecond =
            static_cast<int>(std::lround(enemy.fury * balance.enemyDamagePerSecond(enemy.toughness)));
        enemy.effort = balance.enemies.health * enemy.toughness;
        if (!enemy.brings.empty()) {
            // Looking only further up means that the brought kind's effort is complete, with
            // whatever it brings in turn, and that no kind can bring itself. Three of effort 200
            // add 600. The pointer has to be used before push_back, which may move the list.
            const Enemy* brought = find(enemy.brings);
            if (!brought) row.fail(fmt::format("expected an enemy from further up in brings=\"{}\"", enemy.brings));
            enemy.effort += enemy.broughtCount * brought->effort;
        }
        kinds.push_back(std::move(enemy));
    }
    source.expectNothingElse();
}

// The pointer leads into kinds and is good until that list changes.
const Enemy* Enemies::find(const std::string& name) const {
    const auto found = std::ranges::find(kinds, name, &Enemy::name);
    return found == kinds.end() ? nullptr : &*found;
}

std::vector<std::string> Enemies::names() const {
    std::vector<std::string> names;
    for (const Enemy& enemy : kinds)
        if (enemy.isSent) names.push_back(enemy.name);
    return names;
}

std::string enemyTable(const Enemies& enemies) {
    XmlOutput table("enemies");
    // Kinds that missions may not send are written too, since others can still bring them. Speed
    // is rounded to three digits after the division: 100 a second becomes 1.67.
    for (const Enemy& enemy : enemies.kinds)
        table.root()
            .add("enemy")
            .set("name", enemy.name)
            .set("title", enemy.title)
            .set("world", enemy.world)
            .set("health", enemy.health)
            .set("killMoney", enemy.killMoney)
            .set("damagePerSecond", enemy.damagePerSecond)
            .set("moveSpeed", rounded(enemy.speed / 60))  // in a sixtieth of a second, as units count it
            .set("physical", enemy.physical)
            .set("energy", enemy.energy)
            .set("fire", enemy.fire)
            .set("flies", enemy.flies ? 1 : 0)
            .set("brings", enemy.brings)
            .set("broughtCount", enemy.broughtCount)
            .set("description", enemy.description);
    return table.text();
}

}  // namespace bake
