// What a hero could carry, wear or do instead: the list that takes the place of his loadout.
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/sprites/RVAtlasLoader.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/RVTools.h"
#include "framework/widgets/PanelParts.h"
#include "frontend/base/TeamErrand.h"
#include "frontend/team/UIO_AbilityRow.h"
#include "frontend/team/UIO_GearRow.h"
#include "frontend/team/UI_Screen_ManageTeam.h"
#include "frontend/widgets/GearSample.h"
#include "gamedata/GE_GameData.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "platform/StoreServices.h"

void UI_Screen_ManageTeam::openItemList(ENUM_ItemListType type, int abilitySlot) {
    if (type == ENUM_ItemListType::weaponShop) Analytics::LogEvent("UI - Expand Weapon");
    if (type == ENUM_ItemListType::ability)
        Analytics::LogEvent("UI - Swap Ability", {{"ability", abilitySlot == 0 ? "A" : "B"}});
    startPage();
    buildItemList(type, abilitySlot);
}

void UI_Screen_ManageTeam::buildItemList(ENUM_ItemListType type, int abilitySlot) {
    closeItemList();
    if (!_loadoutFrame) return;
    UI_Transition_Item::Destroy(_loadoutFrame->object());  // it may still be moving in
    _loadoutFrame->object().setActive(false);
    ResetZStack(-50.0f);
    _listView = createCustomObject<RVBaseObject>("listView");
    _listView->object().setParent(&_view->object());
    _listView->LPZ();

    RVBaseObject& closeButton = *createFadingSprite(*this, "gBtnListClose");
    closeButton.object().setParent(&_listView->object());
    closeButton.setX(_loadoutFrame->borderLeft() + closeButton.w2());
    closeButton.setY(_loadoutFrame->borderTop() - closeButton.h2());
    onClick(closeButton, [this] { closeItemList(); },
            {.sound = BruntkeepAssets::sfx().sfx_uiSubtleClick, .reach = 1.5f, .growth = 1.07f});

    UIO_SlicedPanel& tab = *createCustomObject<UIO_SlicedPanel>("shopTab");
    tab.initObject("gFrameFilled", type == ENUM_ItemListType::ability ? "ACTIVE ABILITIES" : "SHOP",
                   _loadoutFrame->w() - closeButton.w(), closeButton.h(), Palette::gcol_uiTeal, 0.0f, -27.5f);
    tab.object().setParent(&_listView->object());
    tab.setX(closeButton.borderRight() + tab.w2());
    tab.setY(closeButton.y());

    const float height = tab.borderBottom() - _loadoutFrame->borderBottom();
    _itemList = createCustomObject<UIO_VerticalItemList>("itemList");
    _itemList->object().setParent(&_listView->object());
    _itemList->setX(_loadoutFrame->x());
    _itemList->setY(tab.borderBottom() - height * 0.5f);
    _itemList->margin = 10.0f;
    _itemList->build(_loadoutFrame->w(), height);
    closeButton.setLz(_itemList->lz() - 100.0f);  // in front of what hides rows above the window
    switch (type) {
        case ENUM_ItemListType::ability: return addAbilities(abilitySlot);
        case ENUM_ItemListType::weaponShop: return addWeapons();
        case ENUM_ItemListType::armourShop: return addArmours();
        default: return;  // nothing is kept anywhere else
    }
}

void UI_Screen_ManageTeam::closeItemList() {
    if (!_listView) return;
    startPage();
    stopPreview();
    _listView->destruct();
    _loadoutFrame->object().setActive(true);
}

// abilities

void UI_Screen_ManageTeam::addAbilities(int slot) {
    using State = UIO_AbilityRow::State;
    const GE_HeroDataFile& hero = *_inspectedHeroData;
    for (const std::string_view name : GE_GameData::getAbilitiesListByClass(hero.heroClass)) {
        const bool isEquipped = name == hero.equippedAbilityID_A || name == hero.equippedAbilityID_B;
        const GE_HeroSkill* own = hero.findSkill(name);
        const auto sample = own ? nullptr : GE_GameData::getActiveAbilityByName(name, true);
        auto& row = *createCustomObject<UIO_AbilityRow>("listItem_ability");
        row.build(*_itemList, own ? *own : *sample,
                  isEquipped ? State::Equipped
                  : own      ? State::Learned
                             : State::NotLearned,
                  [this, name, slot] { swapSkill(name, slot); });
        addRow(row);
    }
}

void UI_Screen_ManageTeam::addRow(UIO_ListItem& row) {
    _itemList->addItem(row);
    _itemList->scroll.addButton(row, [this, opened = Ref(row)] { _itemList->toggleItem(*opened); },
                                {.isSwitch = true, .growth = 1.0f});
}

void UI_Screen_ManageTeam::swapSkill(std::string_view skillName, int slot) {
    (slot == 0 ? _inspectedHeroData->equippedAbilityID_A : _inspectedHeroData->equippedAbilityID_B) = skillName;
    GE_GameData::dataSave_heroTeam();
    Analytics::LogEvent("UI - Select Skill", {{"skill", skillName}});
    buildHeroView();
}

// gear

template <class Gear>
void UI_Screen_ManageTeam::take(const Gear& piece, const UIO_GearRow::Offer& offer) {
    if (!GE_GameData::buy(*_inspectedHeroData, piece, offer.toPay())) return;
    constexpr bool isWeapon = std::is_same_v<Gear, GE_HeroWeapon>;
    Analytics::LogEvent(
        fmt::format("UI - {} {}", offer.isOwned ? "Select" : "Purchase", isWeapon ? "Weapon" : "Armour"),
        {{isWeapon ? "weapon" : "armour", piece.prefabName}});
    buildHeroView();
}

void UI_Screen_ManageTeam::addWeapons() {
    const ENUM_weaponClass kind = heroClassOf(_inspectedHeroData->heroClass)->weapon;
    const std::string equipped = _inspectedHeroData->getWeaponPrefabName();
    for (int tier = 1; tier <= static_cast<int>(GE_GameData::GetWeaponList(kind).size()); ++tier) {
        const auto piece = GE_GameData::createHeroWeapon(tier, kind);
        const Template* prefab = piece ? BruntkeepAssets::instance()->getHeroWeaponByName(piece->prefabName) : nullptr;
        const GearSample<GE_BaseWeapon> sample(prefab);  // its price doesn't depend on who buys it
        GE_BaseWeapon* weapon = sample.gear();
        if (!weapon) continue;
        weapon->qualityTier = tier;
        const UIO_GearRow::Offer offer{.title = RVTools::ToUpper(weapon->weaponName),
                                       .icon = weapon->getWeaponIcon(),
                                       .price = {weapon->calculateCoinCost(), weapon->calculateGemCost()},
                                       .isExclusive = weapon->exclusiveWeapon,
                                       .exclusiveMark = "EXCLUSIVE WEAPON",
                                       .isOwned = GE_GameData::getWeaponFromInventory(*piece) != nullptr,
                                       .isEquipped = piece->prefabName == equipped};
        auto& row = *createCustomObject<UIO_GearRow>("listItem_weaponShop");
        row.build(*_itemList, offer, [this, piece = *piece, offer] { take(piece, offer); });
        const WeaponTrial trial(*_listView, _inspectedHeroData, piece->prefabName);
        if (trial.weapon()) row.showFigures(*trial.weapon());
        if (!offer.isEquipped) {
            row.whenOpened = [this, prefab, opened = Ref(row)] { previewWeapon(*prefab, *opened); };
            row.whenClosed = [this, closed = Ref(row)] {
                if (_previewedRow == closed) stopPreview();
            };
        }
        addRow(row);
        if (GE_GameData::canPay(offer.toPay())) GE_GameData::setWeaponNotified(weapon->weaponName, true);
        if (piece->prefabName == TeamErrand::notificationWeapon) showFirst(row);
    }
    TeamErrand::notificationWeapon.clear();
}

void UI_Screen_ManageTeam::addArmours() {
    const ENUM_armourClass kind = heroClassOf(_inspectedHeroData->heroClass)->armour;
    const std::string equipped = _inspectedHeroData->getArmourPrefabName();
    for (int tier = 1; tier <= static_cast<int>(GE_GameData::GetArmourList(kind).size()); ++tier) {
        const auto piece = GE_GameData::createHeroArmour(tier, kind);
        const Template* prefab = piece ? BruntkeepAssets::instance()->getHeroArmourByName(piece->prefabName) : nullptr;
        const GearSample<GE_BaseArmour> sample(prefab);
        GE_BaseArmour* armour = sample.gear();
        if (!armour) continue;
        armour->armourOwner = _inspectedHero;
        const UIO_GearRow::Offer offer{.title = RVTools::ToUpper(armour->armourName),
                                       .icon = armour->armourIconName,
                                       .price = {armour->calculateCoinCost(), armour->calculateGemCost()},
                                       .isExclusive = armour->exclusiveArmour,
                                       .exclusiveMark = "EXCLUSIVE ARMOUR",
                                       .isOwned = GE_GameData::getArmourFromInventory(*piece) != nullptr,
                                       .isEquipped = piece->prefabName == equipped};
        auto& row = *createCustomObject<UIO_GearRow>("listItem_armourShop");
        row.build(*_itemList, offer, [this, piece = *piece, offer] { take(piece, offer); });
        row.showFigures(*armour);
        addRow(row);
        if (GE_GameData::canPay(offer.toPay())) GE_GameData::setArmourNotified(armour->armourName, true);
        if (piece->prefabName == TeamErrand::notificationArmour) showFirst(row);
    }
    TeamErrand::notificationArmour.clear();
}

// What a notice has just told of.
void UI_Screen_ManageTeam::showFirst(UIO_ListItem& row) { _itemList->toggleItem(row); }

// The weapon of an open row lies in the hero's hand until the row closes.

void UI_Screen_ManageTeam::previewWeapon(const Template& prefab, UIO_ListItem& row) {
    stopPreview();
    if (!_inspectedHero || !_inspectedHero->weapon()) return;
    _previewedRow = row;
    _ownWeapon = _inspectedHero->weapon();
    _ownWeapon->object().setActive(false);
    const GE_BaseWeapon* shown = _inspectedHero->setWeaponFromPrefab(prefab, _inspectedHero->handR.get());
    if (!shown) return;
    shown->object().setLayerOfAll(_inspectedHero->object().layer());
    for (MeshRenderer* part : shown->object().getAllBelow<MeshRenderer>())
        part->material = BruntkeepAssets::instance()->mat_fx_rim;
}

void UI_Screen_ManageTeam::stopPreview() {
    _previewedRow = nullptr;
    if (!_inspectedHero || !_ownWeapon) return;
    if (_inspectedHero->weapon() != _ownWeapon.get()) _inspectedHero->weapon()->destruct();
    _ownWeapon->object().setActive(true);
    _inspectedHero->setWeapon(*_ownWeapon, _inspectedHero->handR.get());
    _ownWeapon = nullptr;
}
