// How a hero gets his gear, his looks and his skills.
#include <algorithm>
#include <utility>

#include "battle/core/heroes/GE_BaseActiveAbility.h"
#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/core/heroes/GE_BasePassiveSkill.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "battle/field/BattleField.h"
#include "battle/field/BattleHud.h"
#include "driver/GE_Main.h"
#include "engine/log/Log.h"
#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/sounds/RVSoundManager.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/kinds/HeroBalance.h"

namespace {

// Without an underscore rfind() gives npos, and npos + 1 is 0, so the whole name comes back:
// "suit_head" and "head" both give "head".
std::string_view lastWord(std::string_view name) { return name.substr(name.rfind('_') + 1); }

}  // namespace

void GE_BaseHero::fields(Fields& f) {
    GE_BaseUnit::fields(f);
    f("bottomPivot", bottomPivot);
    f("handL", handL);
    f("handR", handR);
    f("topAnim", topAnim);
    f("bottomAnim", bottomAnim);
    f("uiSelectedCylinder", uiSelectedCylinder);
}

void GE_BaseHero::init() {
    _automaticallyLinkHitStateMaterials = false;
    GE_BaseUnit::init();
    doHeroAI = GE_Main::instance() && GE_Main::instance()->heroAI;

    voice.init();
    // A random start keeps heroes who appear together from all deciding in the same step. With up
    // to 1 of the 1.25 seconds already gone, the first decision comes after 0.25 to 1.25 seconds.
    sinceDecision = Random::uniform();
    sinceIdlePath = Random::uniform();

    // These serve for empty hands and for weapons of no special kind; chooseAnimations() replaces
    // some of them once he is armed.
    idleHash = Animator::idOf("base.idle");
    moveHash = Animator::idOf("base.run");
    shootHash = Animator::idOf("base.shoot");
    repairHash = Animator::idOf("base.repair");

    _seekTargetInterval = 0.1f;
    _nearTargetsUpdateInterval = 0.25f;
    _movementEaseThreshhold = 30.0f;
    LOSRaySourceOffset = {0.0f, 30.0f, 0.0f};
    hitSelectionOffset = {0.0f, 0.0f, -30.0f};
    hitSelectionRadius = 1600.0f;
    showSelectionRing = true;
    // This gives sortNearbyTargetsList() its weight: whoever it puts in front is picked.
    _pickFirstAggressionTargetInSortedList = true;

    repairs.init();
}

ENUM_HeroClass GE_BaseHero::heroClass() const { return datafile ? datafile->heroClass : ENUM_HeroClass::UNUSED; }

void GE_BaseHero::finaliseDeploy() {
    if (_shadow) _shadow->setActive(true);
    // hasAbilitiesInUI keeps a second call from adding the cards twice. The shadow, which
    // createShadow() hides, is shown before this test and so in the tutorial too.
    if (BattleField::instance()->tutorialMode() || hasAbilitiesInUI) return;
    BattleHud::instance().addHeroCard(*this);
    BattleHud::instance().addHeroAbilityCards(*this);
    hasAbilitiesInUI = true;
}

// gear

void GE_BaseHero::takeRecord(HeroRecord record) {
    datafile = std::move(record);
    setUnitHealth(static_cast<float>(datafile->getHeroHealth()));
}

// The weapon comes first: the animations follow from its kind, and armour bonuses for damage and
// range work on it and are lost when there is none.
void GE_BaseHero::initEquipment() {
    if (!datafile) return;
    equipWeapon();
    chooseAnimations();
    equipArmour();
}

// A menu's model of somebody who is in no team. He wears what his class starts with, and nobody owns that.
bool GE_BaseHero::isStranger() const { return isInUI && datafile->teamIndex < 0; }

std::string GE_BaseHero::chooseWeapon() {
    // A weapon on trial goes before all else and leaves the record untouched.
    if (!weaponOnTrial.empty()) return weaponOnTrial;
    if (isStranger()) {
        const auto own = GE_GameData::createDefaultWeaponByClass(datafile->heroClass);
        return own ? own->prefabName : "";
    }
    const std::string name = datafile->getWeaponPrefabName();
    if (BruntkeepAssets::instance()->checkWeaponExists(name)) return name;
    // With a negative ID there is no entry to purge. The default weapon is then entered for the
    // hero and saved, and the name has to be read again because the one above is the missing
    // weapon's.
    if (datafile->equippedWpnID >= 0) GE_GameData::purgeMissingWeapon(datafile->equippedWpnID);
    GE_GameData::createDefaultWeaponForHero(*datafile);
    GE_GameData::dataSave_heroTeam();
    return datafile->getWeaponPrefabName();
}

void GE_BaseHero::equipWeapon() {
    const Template* prefab = BruntkeepAssets::instance()->getHeroWeaponByName(chooseWeapon());
    if (prefab) setWeaponFromPrefab(*prefab, handR.get());
}

void GE_BaseHero::chooseAnimations() {
    if (!_wpn) return;
    // Only a pistol changes standing and running too; the other kinds keep these from init() and
    // replace the shot alone.
    if (_wpn->isPistol) {
        setFlagOnBoth("hasPistol", true);
        idleHash = Animator::idOf("base.idlePistol");
        moveHash = Animator::idOf("base.runPistol");
        shootHash = Animator::idOf("base.shootPistol");
    }
    if (_wpn->isSniper) {
        setFlagOnBoth("hasSniper", true);
        shootHash = Animator::idOf("base.shootSniper");
    }
    if (_wpn->isMortar) {
        setFlagOnBoth("hasMortar", true);
        shootHash = Animator::idOf("base.shootMortar");
    }
}

void GE_BaseHero::equipArmour() {
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    std::string name;
    if (isStranger()) {
        if (const auto own = GE_GameData::createDefaultArmourByClass(datafile->heroClass)) name = own->prefabName;
    } else if (name = datafile->getArmourPrefabName(); !assets.checkArmourExists(name)) {
        logWarning("hero's armour doesn't exist, replacing with new class-based default armour");
        if (datafile->equippedArmourID >= 0) GE_GameData::purgeMissingArmour(datafile->equippedArmourID);
        GE_GameData::createDefaultArmourForHero(*datafile);
        GE_GameData::dataSave_heroTeam();
        name = datafile->getArmourPrefabName();
    }
    const Template* prefab = assets.getHeroArmourByName(name);
    auto* armour = prefab ? parentSystem()->createTypedObjectFromPrefab<GE_BaseArmour>(*prefab) : nullptr;
    if (!armour) return;
    const std::string_view className = datafile->getDefaultArmourPrefabName();
    // First the suit of his class, then the pieces of the armour over it, so a part that the
    // armour lacks still shows the look of the class. The null material below lets each piece keep
    // its own.
    swapArmour(assets.getHeroArmourSetByName(className),
               assets.getMaterialByName("mat_armour_" + std::string(className)));
    wearPieces(armour->object(), nullptr);
    for (SceneObject* piece : armour->object().children()) piece->destroy();  // he wears them now
    setArmour(*armour);  // last: what is on him already is exchanged as well
}

void GE_BaseHero::setWeapon(GE_BaseWeapon& weapon, SceneObject* mount) {
    // Read before the base class takes the weapon over. Without this test the hero's factor would
    // multiply in again each time he takes the weapon back: 1.2 twice is 1.44. Villains get their
    // own factor in initVillain().
    const bool isNew = !weapon.WeaponOwner();  // who tries another one gets his own back as it is
    GE_BaseUnit::setWeapon(weapon, mount);
    if (isNew && !isVillain) augmentWpnDamage(heroWeaponDamage());
    weapon.SetLightImportance(2);
}

void GE_BaseHero::setArmour(GE_BaseArmour& armour) {
    _armour = armour;
    armour.armourOwner = this;
    armour.object().setParent(&object(), Reparent::KeepLocalPlace);
    armour.object().setLocalPosition({});
    armour.object().setLocalScale(1.0f);
    // The fraction is cut off: 150 with a bonus of 0.15 gives 172.5, so 172.
    setUnitHealth(std::trunc(healthBase + healthBase * armour.getHealthBonus()));
    // Reductions are added up, not multiplied: 0.9 with an armour of 0.8 becomes 0.7, not 0.72. A
    // second call would subtract again.
    phys_dmg_multiplyer -= 1.0f - armour.getPhysicalMultiplier();
    energy_dmg_multiplyer -= 1.0f - armour.getEnergyMultiplier();
    fire_dmg_multiplyer -= 1.0f - armour.getFireMultiplier();
    for (const GE_BaseArmour::Bonus* bonus : armour.bonuses()) applyBonusArmourStat(bonus->stat, bonus->value);
}

void GE_BaseHero::applyBonusArmourStat(ENUM_armourBonusStat stat, float value) {
    // A bonus of 0.1 makes the factor 1.1. Stats that use the factor multiply up over several
    // bonuses, skill duration and skill radius add the plain value, and XP, coins and build money
    // are overwritten, so the last bonus counts there.
    const float factor = 1.0f + value;
    switch (stat) {
        case ENUM_armourBonusStat::none: break;
        case ENUM_armourBonusStat::moveSpeed: moveSpeedBase *= factor; break;
        case ENUM_armourBonusStat::bonusXP: xpMultiplier = value; break;
        case ENUM_armourBonusStat::skillCooloff:
            if (value > 0.5f)
                logWarning(
                    "### ENUM_armourBonusStat.skillCooloff armour stat was capped at 0.5 - check this is correct");
            // A bonus of 0.2 leaves 0.8 of the modifier, 0.5 and more leave half, and a negative
            // one changes nothing.
            skillCooloffModifier *= 1.0f - std::clamp(value, 0.0f, 0.5f);
            break;
        case ENUM_armourBonusStat::skillDuration: skillDurationModifier += value; break;
        case ENUM_armourBonusStat::repairRange: repairs._repairRadius *= factor; break;
        case ENUM_armourBonusStat::repairSpeed: repairs.repairSpeed *= factor; break;
        case ENUM_armourBonusStat::healSpeed: _healSpeed *= factor; break;
        case ENUM_armourBonusStat::damageBoost:
            // augmentWpnDamage() would log a warning without a weapon; here the bonus is passed
            // over quietly.
            if (_wpn) augmentWpnDamage(factor);
            break;
        case ENUM_armourBonusStat::attackRange: augmentWpnRange(factor); break;
        case ENUM_armourBonusStat::skillRadius: skillRadiusModifier += value; break;
        case ENUM_armourBonusStat::bonusCoins: coinMultiplier = value; break;
        case ENUM_armourBonusStat::bonusBuildMoney: buildMoneyMultiplier = value; break;
    }
}

// looks

// Each piece of a suit replaces the piece of his body whose name ends in the same word.
void GE_BaseHero::wearPieces(const SceneObject& suit, const std::shared_ptr<Material>& material) {
    const std::vector<MeshRenderer*> pieces = suit.getAllBelow<MeshRenderer>(Search::InactiveToo);
    for (MeshRenderer* worn : object().getAllBelow<MeshRenderer>(Search::InactiveToo)) {
        // If the suit hangs below him, this search finds its pieces as well, and they must not be
        // dressed in themselves.
        if (worn->object().isBelow(suit)) continue;
        for (const MeshRenderer* piece : pieces) {
            // The inner loop runs on after a match: when several pieces end in the same word, the
            // last one stays.
            if (lastWord(worn->object().name()) != lastWord(piece->object().name())) continue;
            worn->mesh = piece->mesh;
            worn->material = material ? material : piece->material;
        }
    }
}

void GE_BaseHero::swapArmour(const std::vector<const Template*>& parts, const std::shared_ptr<Material>& material) {
    for (const Template* part : parts) {
        // The renderers are read from a copy of the template, which can go as soon as its meshes
        // and materials are taken over.
        SceneObject& sample = part->copy();
        wearPieces(sample, material);
        sample.destroy();
    }
}

void GE_BaseHero::swapMaterialOnMeshPieceByName(const std::shared_ptr<Material>& material, std::string_view piece) {
    if (!material) return;
    for (MeshRenderer* worn : object().getAllBelow<MeshRenderer>(Search::InactiveToo))
        if (lastWord(worn->object().name()) == piece) worn->material = material;
}

void GE_BaseHero::setUISelectedMaterials() { _hitFlash.show(BruntkeepAssets::instance()->mat_fx_rim, false); }
void GE_BaseHero::restoreNormalMaterials() { _hitFlash.show(nullptr, false); }

SceneObject* GE_BaseHero::getGameObjectByName(std::string_view name) {
    return object().name() == name ? &object() : object().find(name);
}

void GE_BaseHero::createShadow() {
    if (isInUI) return;
    GE_BaseUnit::createShadow();
    // finaliseDeploy() shows it again; a clone's shadow is left as it is from the start.
    if (_shadow && !isClone) _shadow->setActive(false);  // until he has landed
}

// skills

void GE_BaseHero::initSkills(bool onlyPassives) {
    if (!datafile) return;
    for (const auto& skill : datafile->skillRanks) {
        if (!skill) continue;
        // Passive skills all take effect, an active one only when its name is in one of the two
        // equipped slots and onlyPassives is off.
        if (auto* passive = dynamic_cast<GE_BasePassiveSkill*>(skill.get()))
            addPassiveSkill(*passive, passive->skillRank);
        else if (GE_BaseActiveAbility* ability = skill->asActiveAbility();
                 ability && !onlyPassives &&
                 (ability->skillName == datafile->equippedAbilityID_A ||
                  ability->skillName == datafile->equippedAbilityID_B))
            addHeroAbility(*ability, ability->skillRank);
    }
}

void GE_BaseHero::addPassiveSkill(GE_BasePassiveSkill& skill, int rank) {
    // A second entry of the same name would apply the initial effect again on top of the first.
    // The rank is set before that effect, so the skill can scale by it.
    if (_passiveSkills.contains(skill.skillName)) {
        logError("addPassiveSkill > already has skill named: {}", skill.skillName);
        return;
    }
    skill.skillRank = rank;
    skill.applyInitialEffect(*this);
    if (skill.hasOnGoingEffect) _constantEffectPassiveSkills.push_back(skill);
    _passiveSkills.emplace(skill.skillName, skill);
}

void GE_BaseHero::addHeroAbility(GE_BaseActiveAbility& ability, int rank) {
    // The owner is set before init(), so the ability can reach its hero there.
    ability.heroUnit = this;
    ability.init();
    ability.skillRank = rank;
    _activeAbilities.push_back(ability);
}

void GE_BaseHero::initVillain() {
    // Needs a record. isVillain has to be set before the weapon comes, because setWeapon() reads
    // it and then leaves the hero's damage factor out.
    isVillain = doVillainAI = true;
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    const std::string_view className = datafile->getDefaultArmourPrefabName();
    swapArmour(assets.getHeroArmourSetByName(className),
               assets.getMaterialByName("mat_armour_" + std::string(className)));
    if (const auto weapon = GE_GameData::createDefaultWeaponByClass(datafile->heroClass))
        if (const Template* prefab = assets.getHeroWeaponByName(weapon->prefabName))
            setWeaponFromPrefab(*prefab, handR.get());
    // Truncated before multiplying, so the result is a multiple of 10: 150.5 becomes 1500.
    setUnitHealth(10.0f * std::trunc(healthBase));
    if (_wpn) augmentWpnDamage(0.25f);
    if (BoxCollider* touchArea = object().getBelow<BoxCollider>())
        touchArea->object().setLayer(Layer("enemySelection"));
    // Comes after the suit and the weapon, so the renderers already carry the materials these
    // bring.
    findAndLinkHitStateMaterials(assets.mat_villain);
}

// what skills change

void GE_BaseHero::augmentWpnDamage(float factor) {
    if (!_wpn) {
        logWarning("augmentWpnDamage > hero has no weapon to augment yet.");
        return;
    }
    // The weapon's own values change, so factors pile up: 1.2 and then 0.5 leave 0.6 of the first
    // damage.
    for (float* damage : {&_wpn->physicalDamage, &_wpn->energyDamage, &_wpn->fireDamage}) *damage *= factor;
}

void GE_BaseHero::augmentWpnRange(float factor) {
    // The range is changed through the weapon's setter, since code such as defendHQ() compares
    // with sqrRange and not with range.
    if (_wpn)
        _wpn->setWpnRange(_wpn->range * factor);
    else
        logWarning("augmentWpnRange > hero has no weapon to augment yet.");
}

void GE_BaseHero::augmentWpnAOE(float more) {
    if (_wpn)
        _wpn->AOEBonus += more;
    else
        logWarning("augmentWpnAOE > hero has no weapon to augment yet.");
}

void GE_BaseHero::setPointBlankBonusOnWeapon(float more) {
    if (_wpn)
        _wpn->pointBlankBonus += more;
    else
        logWarning("setPointBlankBonusOnWeapon > hero has no weapon to augment yet.");
}

void GE_BaseHero::setAirDamageBonus(float bonus) {
    // Unlike the two bonuses above, this one is set and not added, so the last call counts.
    if (_wpn)
        _wpn->airUnitBonus = bonus;
    else
        logWarning("set airUnitBonus on hero, but hero has no weapon to augment yet.");
}
