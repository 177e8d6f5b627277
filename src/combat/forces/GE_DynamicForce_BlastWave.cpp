/*
 * Grows a ring from a point and lets a table of rules decide whom it reaches and what happens to
 * them. Setting the kind picks the rule, tints the rings and collects the candidates from the unit
 * manager. Each frame then widens the radius, takes the units that fall inside it off the list,
 * acts on them and redraws the rings. The strength and duration fields are read at the moment of
 * acting, so they may still be written after the kind was set, as long as no step has run in
 * between.
 */
#include "combat/forces/GE_DynamicForce_BlastWave.h"

#include <algorithm>
#include <optional>

#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "battle/core/towers/GE_BaseTower.h"
#include "battle/effects/GE_SubSys_FXManager.h"
#include "combat/status/UnitAffectors.h"
#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/Palette.h"
#include "framework/tools/RVTime.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/kinds/EnumNames.h"

using Wave = GE_DynamicForce_BlastWave;
using dmgType = GE_GameConst::dmgType;

// One row for a kind of wave. The flags choose the unit lists that are searched, while the act
// function may still turn down single units, such as dead heroes or towers without a weapon.
struct WaveRule {
    ENUM_WaveType kind;
    void (*act)(const Wave& wave, GE_BaseUnit& unit);
    bool enemies = false, heroes = false, towers = false;  // whom it reaches
    Color color;
    std::optional<Color> innerColor = {};  // if the inner ring has another one
};

namespace {

constexpr float slowed = 0.1f;         // share of its speed that is left
constexpr float crippleAmount = 0.1f;  // more damage, as a share

bool isArmedTower(GE_BaseUnit& unit) {
    const GE_BaseTower* tower = unit.asTower();
    return tower && tower->hasInstallation() && tower->hasWeapon();
}

void explodeAt(const GE_BaseUnit& unit, const std::shared_ptr<Material>& material, const Template& particles) {
    GE_SubSys_FXManager::instance()->createExplosionAtLocation(unit.hitPosition(), 0.5f, material, particles);
}

void explodeRed(const GE_BaseUnit& unit) {
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    explodeAt(unit, assets.mat_glowRed, assets.fx_particleExplosionHorror);
}

// what each kind does

void burn(const Wave& wave, GE_BaseUnit& unit) { unit.dealDamage(wave.fireDMG, dmgType::fire, nullptr); }
void electrify(const Wave& wave, GE_BaseUnit& unit) { unit.dealDamage(wave.energyDMG, dmgType::energy, nullptr); }

// The lightning is drawn only while the source unit exists; damage and slowing do not depend on
// it.
void shock(const Wave& wave, GE_BaseUnit& unit) {
    if (wave.sourceUnit)
        GE_SubSys_FXManager::instance()->createXZLightningRay(wave.sourceUnit->hitPosition(), unit.hitPosition(),
                                                              {.segments = 12,
                                                               .color = Palette::gcol_dmgEnergy,
                                                               .segmentVariance = 12.0f,
                                                               .angleVariance = MathLib::R22});
    electrify(wave, unit);
    unit.applySlow(slowed, wave.effectDuration);
}

void cripple(const Wave& wave, GE_BaseUnit& unit) { unit.cripple(wave.effectDuration, crippleAmount); }

void hack(const Wave& wave, GE_BaseUnit& unit) {
    unit.hack(wave.effectDuration);
    explodeRed(unit);
}

// A tower needs both an installation and a weapon to get a shield, whereas for a repair the
// installation is enough.
void shield(const Wave& wave, GE_BaseUnit& unit) {
    const GE_BaseHero* hero = unit.asHero();
    if ((hero && !hero->isDead()) || isArmedTower(unit))
        giveEffect<GE_UnitAffector_BasicShield>(unit, wave.effectDuration, wave.effectRank);
}

void repairTower(const Wave&, GE_BaseUnit& unit) {
    GE_BaseTower* tower = unit.asTower();
    if (tower && tower->hasInstallation()) tower->repair(1.0f, true);
}

void heal(const Wave&, GE_BaseUnit& unit) {
    if (!unit.isDead()) unit.heal(1.0f);  // nobody comes back from dying
}

// Serves both friends and foes: the flags in the rule table decide who goes berserk.
void enrage(const Wave& wave, GE_BaseUnit& unit) {
    giveEffect<GE_UnitAffector_Berserk>(unit, wave.effectDuration, wave.effectRank);
}

// Anything may happen: mostly bad things to enemies, and good ones to friends.
void surpriseEnemy(const Wave& wave, GE_BaseUnit& enemy) {
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    const auto blast = [&](dmgType type, const std::shared_ptr<Material>& material, const Template& particles) {
        explodeAt(enemy, material, particles);
        enemy.dealDamage(Random::between(5000.0f, 20000.0f), type, nullptr);
    };
    // Six equal chances, of which the last two share the default: crippling comes up in a third of
    // the cases, the others in a sixth each. The blasts roll their own damage and ignore the
    // wave's energyDMG and fireDMG.
    switch (Random::below(6)) {
        case 0: blast(dmgType::energy, assets.mat_electro, assets.fx_particleExplosionElectro); break;
        case 1: blast(dmgType::physical, assets.mat_impact, assets.fx_particleExplosionImpact); break;
        case 2: blast(dmgType::fire, assets.mat_fire, assets.fx_particleExplosionFire); break;
        case 3:
            enemy.applySlow(slowed, wave.effectDuration);
            explodeRed(enemy);
            break;
        default: cripple(wave, enemy); explodeRed(enemy);
    }
}

constexpr int surpriseRank = 5;

// The duration comes from the wave, but the rank is the fixed surpriseRank, whatever effectRank
// says.
void surpriseHero(const Wave& wave, GE_BaseHero& hero) {
    switch (Random::below(4)) {
        case 0: hero.heal(1.0f); break;
        case 1: giveEffect<GE_UnitAffector_Berserk>(hero, wave.effectDuration, surpriseRank); break;
        case 2: giveEffect<GE_UnitAffector_BasicShield>(hero, wave.effectDuration, surpriseRank); break;
        default: hero.goInvisible(wave.effectDuration);
    }
}

// Unlike heroes, towers keep their effects for a fixed ten seconds, whatever the wave's duration.
void surpriseTower(GE_BaseTower& tower) {
    constexpr float seconds = 10.0f;
    switch (Random::below(3)) {
        case 0: tower.repair(1.0f, true); break;
        case 1:
            // The boost is given first and its amount written into the effect that comes back.
            giveEffect<GE_UnitAffector_DMGBoost>(tower, seconds, surpriseRank).boostAmount =
                GE_GameConst::getSkillVal_ultraTowerDMGBoost(surpriseRank);
            break;
        default: giveEffect<GE_UnitAffector_BasicShield>(tower, seconds, surpriseRank);
    }
}

// The enemy test comes first. A dead hero fails the second test, and a tower without installation
// or weapon fails the third, so nothing happens to them.
void surprise(const Wave& wave, GE_BaseUnit& unit) {
    if (unit.asEnemy())
        surpriseEnemy(wave, unit);
    else if (GE_BaseHero* hero = unit.asHero(); hero && !hero->isDead())
        surpriseHero(wave, *hero);
    else if (isArmedTower(unit))
        surpriseTower(*unit.asTower());
}

using P = Palette;
constexpr Color steel{0.7f, 0.7f, 0.7f, 1.0f}, dim{0.35f, 0.35f, 0.35f, 1.0f};

// Searched by kind, so the order of the rows does not matter. Flags that a row leaves out are
// false. The table lasts as long as the program, which lets a wave keep a plain pointer to its
// row. A new kind needs a row here, or setWaveType logs an error.
constexpr WaveRule rules[] = {
    {.kind = ENUM_WaveType::energy, .act = electrify, .enemies = true, .color = P::gcol_dmgEnergy},
    {.kind = ENUM_WaveType::fire, .act = burn, .enemies = true, .color = P::gcol_dmgFire},
    {.kind = ENUM_WaveType::shock, .act = shock, .enemies = true, .color = P::gcol_dmgEnergy},
    {.kind = ENUM_WaveType::cripple, .act = cripple, .enemies = true, .color = P::gcol_healthRed},
    {.kind = ENUM_WaveType::hack, .act = hack, .enemies = true},
    {.kind = ENUM_WaveType::shield, .act = shield, .heroes = true, .towers = true, .color = steel},
    {.kind = ENUM_WaveType::repairTowers, .act = repairTower, .towers = true, .color = dim},
    {.kind = ENUM_WaveType::healHeroes, .act = heal, .heroes = true, .color = P::gcol_healthGreen},
    {.kind = ENUM_WaveType::heroBerserk, .act = enrage, .heroes = true, .color = dim},
    {.kind = ENUM_WaveType::enemyBerserk, .act = enrage, .enemies = true},
    {.kind = ENUM_WaveType::antiReality,
     .act = surprise,
     .enemies = true,
     .heroes = true,
     .towers = true,
     .color = P::gcol_uiTeal,
     .innerColor = P::gcol_uiRed},
};

}  // namespace

void GE_DynamicForce_BlastWave::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("mainBlast", mainBlast);
    f("subBlast", subBlast);
}

// To be called once for a wave: colors are multiplied into the meshes and targets are appended, so
// a second call would add to the first. For a kind without a row the rule stays null, but the
// target list stays empty too, so the ring grows and ends without reading the rule.
void GE_DynamicForce_BlastWave::setWaveType(ENUM_WaveType kind) {
    const auto found = std::ranges::find(rules, kind, &WaveRule::kind);
    if (found == std::end(rules)) {
        logError("missing case rule for blast wave init waveType: {}", nameOf(kind));
        return;
    }
    rule = found;
    if (mainBlast) RVMeshUtil::multiplyMeshColorOnGameObject(*mainBlast, rule->color);
    if (subBlast) RVMeshUtil::multiplyMeshColorOnGameObject(*subBlast, rule->innerColor.value_or(rule->color));

    const GE_SubSys_UnitManager& units = *GE_SubSys_UnitManager::instance();
    // Units that have not landed yet are left out for good, even if they land while the ring is
    // still growing.
    const auto include = [&](bool wanted, const UnitList& list) {
        for (const Ref<GE_BaseUnit>& unit : list)
            if (wanted && unit && unit->hasLanded()) _potentialTargets.push_back(unit);
    };
    include(rule->enemies, units.getEnemies());
    include(rule->heroes, units.getHeroes());
    include(rule->towers, units.getTowers());
}

void GE_DynamicForce_BlastWave::onStep() {
    constexpr float growth = 18.0f;  // units a frame
    RVBaseObject::onStep();
    // While time stands still nothing may go on, as the fading in showRings is applied per call
    // and does not depend on the frame's length.
    if (RVTime::deltaTime == 0.0f) return;
    _blastRadiusCurrent += growth * RVTime::deltaP;
    reachUnits();
    showRings();
    // Checked last, so the final radius still acts and is drawn. At a deltaP of 1 the ring goes
    // from 100 to 1252 in 64 frames.
    if (_blastRadiusCurrent > blastRadiusMax) destruct();
}

void GE_DynamicForce_BlastWave::reachUnits() {
    // Half of the squared radius, so units are reached at about 0.707 of the ring's radius: a ring
    // of 1000 acts up to 707. Height is ignored below.
    const float reachSquared = 0.5f * _blastRadiusCurrent * _blastRadiusCurrent;
    // Runs backwards because erasing an entry shifts only those behind it, which have been looked
    // at already.
    for (size_t index = _potentialTargets.size(); index-- > 0;) {
        // A copy, not a reference to the entry, since the entry is erased before the unit is used.
        const Ref<GE_BaseUnit> unit = _potentialTargets[index];
        if (unit) {
            const Vec3 way(unit->x() - x(), 0.0f, unit->z() - z());
            if (glm::dot(way, way) >= reachSquared) continue;
        }
        // Removed before acting, so no unit is hit twice. Empty references end up here as well and
        // are just dropped.
        _potentialTargets.erase(_potentialTargets.begin() + static_cast<std::ptrdiff_t>(index));
        if (unit) rule->act(*this, *unit);
    }
}

void GE_DynamicForce_BlastWave::showRings() {
    constexpr float meshRadius = 25.0f, innerShare = 0.93f;
    constexpr Color fade{0.9f, 0.9f, 0.9f, 1.0f};
    // Starts beyond a radius of 1000 with the usual maximum of 1250. The factor 0.9 piles up in
    // the mesh colors: over the last 14 frames at a deltaP of 1 they sink to about 23%, while
    // alpha stays.
    const bool fades = _blastRadiusCurrent > 0.8f * blastRadiusMax;
    const auto show = [&](const Ref<SceneObject>& ring, float share, float degrees) {
        if (!ring) return;
        if (fades) RVMeshUtil::multiplyMeshColorOnGameObject(*ring, fade);
        // Turns a radius in units into a scale of the mesh: at 500 the outer ring gets 20 and the
        // inner one 18.6.
        ring->setLocalScale(share * _blastRadiusCurrent / meshRadius);
        ring->setLocalRotation(ring->localRotation() * fromEuler({0.0f, degrees * RVTime::deltaP, 0.0f}));
    };
    show(mainBlast, 1.0f, 4.0f);
    show(subBlast, innerShare, -2.0f);
}
