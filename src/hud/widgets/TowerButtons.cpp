#include "hud/widgets/TowerButtons.h"

#include <algorithm>
#include <fmt/format.h>
#include <utility>

#include "battle/core/towers/GE_BaseTower.h"
#include "battle/core/towers/GE_DelayedDeployment.h"
#include "battle/field/BattleField.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/Palette.h"
#include "gamedata/kinds/TowerTable.h"

namespace {

std::string_view frameFor(std::string_view kindName) {
    const TowerKind* kind = TowerTable::towerKindNamed(kindName);
    if (!kind) return "gTowerBuildFrameBlue";
    switch (kind->dmgType) {
        case GE_GameConst::dmgType::physical: return "gTowerBuildFrameImpact";
        case GE_GameConst::dmgType::energy: return "gTowerBuildFrameEnergy";
        case GE_GameConst::dmgType::fire: return "gTowerBuildFrameFire";
        default: return "gTowerBuildFrameBlue";
    }
}

}  // namespace

void UIO_RadialMenuItem_Base::setTower(GE_BaseTower& tower, const Look& look) {
    _tower = tower;
    _towerName = look.kind;
    if (look.isSmall) capsuleYOffset = -57.0f;
    const auto add = [&](std::string_view sprite, float depth) {
        RVBaseObject* part = uiScreen()->createSpriteNamed(sprite);
        part->object().setParent(&object(), Reparent::KeepLocalPlace);
        part->object().setLocalPosition({0.0f, 0.0f, depth});
        return part;
    };
    baseGraphic = add(look.isSmall ? "gTowerBuildSmallBtn" : frameFor(look.kind), 1.0f);
    btnIcon = add(look.icon, -1.0f);
    setW(baseGraphic->w());
    setH(baseGraphic->h());
}

// The frame is drawn for the upper left; it always points away from the tower.
void UIO_RadialMenuItem_Base::placeAround(Vec2 place) {
    object().setLocalPosition({place, -20.0f});
    baseGraphic->object().setLocalScale({place.x > 0.0f ? -1.0f : 1.0f, place.y < 0.0f ? -1.0f : 1.0f, 1.0f});
}

void UIO_RadialMenuItem_Base::onStep() {
    updateDisplay();
    RVBaseObject::onStep();
}

GE_GameConst::towerArchType UIO_RadialMenuItem_Base::towerArchType() const {
    if (!_towerName.empty()) return TowerTable::getTowerType(_towerName);
    return _tower ? _tower->towerType : GE_GameConst::towerArchType::NONE;
}

void UIO_RadialMenuItem_Base::updateDisplay() {
    const std::optional<int> price = cost();
    price ? setCost(*price) : hideCost();
    isAllowed() ? setEnabledState() : setDisabledState();
}

void UIO_RadialMenuItem_Base::setEnabledState() { setLook(true, Palette::white); }
void UIO_RadialMenuItem_Base::setDisabledState() { setLook(false, Palette::gcol_transparency75); }

void UIO_RadialMenuItem_Base::setLook(bool enabled, const Color& color) {
    if (std::exchange(btnEnabled, enabled) == enabled) return;
    RVMeshUtil::setRecursiveMeshColorOnAllObjectsIn(object(), color);
    if (_costDisplay && !dimsPrice) _costDisplay->setColor(Palette::white);
}

void UIO_RadialMenuItem_Base::hideCost() {
    if (_costBG) _costBG->destruct();
}

void UIO_RadialMenuItem_Base::setCost(int cost) {
    if (!_costBG) {
        _costBG = uiScreen()->createSpriteNamed("gMoneyCapsuleFrame");
        _costBG->object().setParent(&object(), Reparent::KeepLocalPlace);
        _costBG->object().setLocalPosition({0.0f, capsuleYOffset, -2.0f});
        _costDisplay = uiScreen()->createCustomObject<RVSpriteString>("tower cost");
        _costDisplay->alignment = stringAlignment::center;
        _costDisplay->object().setParent(&_costBG->object(), Reparent::KeepLocalPlace);
        _costDisplay->object().setLocalPosition({0.0f, 0.0f, -1.0f});
    }
    const Color& color = btnEnabled || !dimsPrice ? Palette::white : Palette::gcol_transparency75;
    _costDisplay->setString(fmt::format("{}{}", sign, std::clamp(cost, 0, 9999)), Palette::font_heading, color);
}

int UIO_RadialMenuItem_Base::money() { return BattleField::instance()->buildMoney(); }

// what each kind asks

std::optional<int> UIO_TowerBuildBtn::cost() const {
    if (!tower() || !techUnlocked) return std::nullopt;
    return static_cast<int>(tower()->getBuildCostForTowerName(_towerName));
}

bool UIO_TowerBuildBtn::isAllowed() const {
    return techUnlocked && tower() && !tower()->pendingDeployment && *cost() <= money();
}

std::optional<int> UIO_TowerUpgradeBtn::cost() const {
    if (!tower() || (typeSlot == -1 && tower()->atMaxLevel())) return std::nullopt;
    return static_cast<int>(tower()->getUpgradeCost(typeSlot));
}

bool UIO_TowerUpgradeBtn::isAllowed() const {
    const std::optional<int> price = cost();
    return price && *price <= money() && techUnlocked && !tower()->isDisabled() && !tower()->pendingDeployment;
}

std::optional<int> UIO_TowerRepairBtn::cost() const {
    if (!tower()) return std::nullopt;
    return static_cast<int>(tower()->getRepairCost());
}

bool UIO_TowerRepairBtn::isAllowed() const { return tower() && money() > 0 && tower()->getHealthP() < 1.0f; }

std::optional<int> UIO_TowerSellBtn::cost() const {
    return isAllowed() ? static_cast<int>(tower()->getSellValue()) : 0;
}

bool UIO_TowerSellBtn::isAllowed() const { return tower() && !tower()->pendingDeployment; }
