// What a unit carries and shows: weapon, shadow, health bar.
#include "battle/core/units/GE_BaseUnit.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "battle/field/BattleField.h"
#include "driver/GE_Main.h"
#include "engine/log/Log.h"
#include "framework/sprites/UIO_FilledSprite.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

// weapon

GE_BaseWeapon* GE_BaseUnit::getWPN() const {
    // A missing weapon is logged and comes back as null, so the caller still has to check.
    if (!_wpn) logError("_wpn is null > this: {} unitname: {}", describe(), unitName);
    return _wpn.get();
}

void GE_BaseUnit::installDefaultWeapon() {
    if (weaponPrefab)
        setWeaponFromPrefab(*weaponPrefab, weaponParent.get());
    else
        logError("weaponPrefab is null on {}", unitName);
}

// Returns null, and leaves the present weapon alone, if the prefab yields no weapon. The homing
// flag is raised here and not in setWeapon(); findAggressionTarget() and canAttack() rely on it.
GE_BaseWeapon* GE_BaseUnit::setWeaponFromPrefab(const Template& prefab, SceneObject* mount) {
    auto* weapon = parentSystem()->createTypedObjectFromPrefab<GE_BaseWeapon>(prefab);
    if (!weapon) return nullptr;
    if (weapon->isHoming) _hasHomingWeapon = true;
    setWeapon(*weapon, mount);
    return weapon;
}

void GE_BaseUnit::setWeapon(GE_BaseWeapon& weapon, SceneObject* mount) {
    _wpn = weapon;
    weapon.setWeaponOwner(this);
    SceneObject& parent = mount ? *mount : object();
    // The parent comes first, since the local place and scale that follow are relative to it. The
    // weapon ends up exactly on the mount, turned like it.
    weapon.object().setParent(&parent, Reparent::KeepLocalPlace);
    weapon.object().setRotation(parent.rotation());
    weapon.object().setLocalPosition({});
    weapon.object().setLocalScale(1.0f);
    // A weapon without turning parts leaves those of the unit in use.
    if (weapon.wpnRotationYObject) wpnRotationYObject = weapon.wpnRotationYObject;
    if (weapon.wpnRotationXObject) wpnRotationXObject = weapon.wpnRotationXObject;
}

float GE_BaseUnit::dmgPhys() const { return _wpn ? _wpn->physicalDamage : 0.0f; }
float GE_BaseUnit::dmgEnergy() const { return _wpn ? _wpn->energyDamage : 0.0f; }
float GE_BaseUnit::dmgFire() const { return _wpn ? _wpn->fireDamage : 0.0f; }
float GE_BaseUnit::attackRadius() const { return _wpn ? _wpn->range : 0.0f; }

float GE_BaseUnit::unitDPS() const {
    if (!_wpn) return 0.0f;
    // Primed as for a real shot, so the bonuses against the present target count. The reset
    // afterwards keeps a mere question from leaving them on the weapon.
    primeWeapon();
    const float damage = _wpn->dps();
    _wpn->resetDMGAugments();
    return damage;
}

Vec3 GE_BaseUnit::getGibForceBias(const GE_BaseUnit& victim) const {
    return _wpn ? _wpn->getGibForceBias(victim) : Vec3();
}

float GE_BaseUnit::getGibExplosiveBonus() const { return _wpn ? _wpn->explosiveGibForce : 0.0f; }

void GE_BaseUnit::findAndLinkHitStateMaterials(const std::shared_ptr<Material>& inPlace) {
    _baseMaterialOverride = inPlace;
    _hitFlash.link(object(), inPlace);
}

void GE_BaseUnit::setHitboxExpansion(float factor) {
    // Always from the initial scale, so calls don't add up: 1.5 twice is still 1.5 times, and 1
    // restores the original.
    if (hitBox) hitBox->object().setLocalScale(_initialHitBoxScale * factor);
}

// shadow

void GE_BaseUnit::createShadow() {
    _shadow = customShadow ? customShadow : Ref(BruntkeepAssets::instance()->smallShadow->copy());
    // A sibling of the unit and not its child, so it doesn't tilt along, but has to be moved by
    // hand.
    _shadow->setParent(object().parent(), Reparent::KeepLocalPlace);
    _shadow->setPosition(object().position() + Vec3(0.0f, 0.1f, 0.0f));
    if (MeshRenderer* picture = _shadow->get<MeshRenderer>(); picture && GE_Main::SupportsLights)
        picture->setEnabled(false);  // the sun throws a better one
}

void GE_BaseUnit::updateShadowPosition() {
    // The height is fixed, so the shadow stays near the ground however high the unit is.
    _shadow->setPosition({x(), 0.1f, z()});
    if (restrictMainRotationToYAxis)
        _shadow->setLocalRotation(object().localRotation());
    else
        _shadow->setEuler({0.0f, object().euler().y + 90.0f, 0.0f});
}

// health bar: from the first damage on

void GE_BaseUnit::createHealthBar() {
    layHealthBar(fightsAgainstPlayer() ? "gUnitHealthBar" : "gUnitHealthBarOwn", "gUnitHealthBarEmpty");
}

void GE_BaseUnit::layHealthBar(std::string_view full, std::string_view empty) {
    if (_healthBar) return;
    _healthBarUpdateOverride = false;
    _healthBar = parentSystem()->createCustomSprite<UIO_FilledSprite>(full);
    _healthBarUnder = parentSystem()->createCustomSprite<UIO_FilledSprite>(empty);
    _healthBar->Fill(FillType::Horizontal, 1.0f);
    _healthBarUnder->Fill(FillType::Horizontal, 0.0f);
    // As a child, the empty part follows the full one, and only the latter needs placing and
    // scaling.
    _healthBarUnder->object().setParent(&_healthBar->object(), Reparent::KeepLocalPlace);
    _healthBarUnder->LPZ();
    _healthBar->object().setEuler({90.0f, 180.0f, 0.0f});
}

void GE_BaseUnit::showHealth() {
    const float share = getHealthP();
    // Nothing is redrawn while the health stays the same. At 0.7 the full part fills 0.7 and the
    // empty part the remaining 0.3.
    if (_healthBar->FillAmount() == share) return;
    _healthBar->Fill(FillType::Horizontal, share, true);
    _healthBarUnder->Fill(FillType::Horizontal, 1.0f - share);
}

void GE_BaseUnit::updateHealthBar() {
    showHealth();
    const float zoom = BattleField::instance()->zoom();
    // Zoom 0.25 gives 1.5 times the size and zoom 0 twice; at 0.5 the formula gives 1, so there is
    // no jump.
    const float growth = zoom < 0.5f ? 2.0f - 2.0f * zoom : 1.0f;  // readable from afar
    _healthBar->object().setLocalScale(_healthBarScale * growth);
    _healthBar->object().setPosition(hitPosition() + _healthBarOffset);
}
