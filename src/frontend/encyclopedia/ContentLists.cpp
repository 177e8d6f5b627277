// What the encyclopedia's list shows: a menu from a file, or all heroes, towers or enemies of a world.
#include <algorithm>
#include <cctype>
#include <fmt/format.h>

#include "engine/log/Log.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/storage/RVLocalStorage.h"
#include "framework/tools/Palette.h"
#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"
#include "frontend/encyclopedia/Encyclopedia.h"
#include "frontend/encyclopedia/Known.h"
#include "frontend/encyclopedia/UIO_EncyclopediaListItem.h"
#include "frontend/widgets/ClassPortraits.h"
#include "gamedata/catalogue/BruntkeepAssets.h"
#include "gamedata/kinds/EnumNames.h"

namespace {

constexpr std::string_view unknownIcon = "gHeroCellPortraitUnknown";

}  // namespace

void Encyclopedia::DisplayMenuList(const XmlElement& document, std::string_view title) {
    beginList(title);
    for (const XmlElement* item : document.all("MenuItem")) {
        const std::string name(item->attribute("name", ""));
        addRow({.id = name,
                .title = name,
                .icon = std::string(item->attribute("icon", "")),
                .inset = parseFloat(item->attribute("inset", "0")).value_or(0.0f)});
    }
    endList();
}

void Encyclopedia::DisplayContentList(const XmlElement& list, std::string_view title) {
    const std::string_view content = list.attribute("content", ""), exceptions = list.attribute("exceptions", "");
    if (content.empty() && !exceptions.empty()) return logError("No content list for {}", exceptions);
    _currentContentList = valueNamed<ContentList>(content).value_or(ContentList::INVALID);
    ResetLastRotation();
    beginList(title);
    switch (_currentContentList) {
        case ContentList::Heroes: ListHeroClasses(); break;
        case ContentList::Towers: ListTowers(); break;
        case ContentList::SteamcrustEnemies:
        case ContentList::HorrorEnemies:
        case ContentList::RobotEnemies: ListEnemies(exceptions); break;
        default: logError("Content not being collected for {}", content.empty() ? "INVALID" : content); break;
    }
    endList();
}

void Encyclopedia::ListHeroClasses() {
    for (const HeroClass& shown : heroClasses()) {
        const std::string name(nameOf(shown.id));
        if (isKnown(shown.id))
            addRow({.id = name, .title = name, .icon = cellPortraitOf(shown.id)});
        else
            addRow({.id = name, .title = "Unknown Hero", .icon = std::string(unknownIcon)});
    }
}

void Encyclopedia::ListTowers() {
    for (const std::string_view type : enumNames(GE_GameConst::towerArchType())) {
        const GE_GameConst::towerArchType tower = TowerTable::getTowerType(type);
        if (!TowerTable::isTower(tower)) continue;
        const std::string name(type);
        const TowerKind* kind = TowerTable::towerKindNamed(name);
        if (kind && isKnown(*kind))
            addRow({.id = name,
                    .title = TowerTable::getTowerDisplayName(tower),
                    .icon = TowerTable::getTowerIconName(tower)});
        else
            addRow({.id = name, .title = "Undiscovered Tower", .icon = std::string(unknownIcon)});
    }
}

// The weakest first.
void Encyclopedia::ListEnemies(std::string_view exceptions) {
    const bool isHorror = _currentContentList == ContentList::HorrorEnemies;
    const bool isRobot = _currentContentList == ContentList::RobotEnemies;
    const std::string_view world = isHorror ? "horror" : isRobot ? "robot" : "steamCrust";

    std::vector<const EnemyKind*> kinds;
    const std::vector<std::string> leftOut = splitText(exceptions, ',');
    for (const EnemyKind& kind : enemyKinds())
        if (kind.world == world && std::ranges::find(leftOut, kind.name) == leftOut.end()) kinds.push_back(&kind);
    std::ranges::stable_sort(kinds, {},
                             [](const EnemyKind* kind) { return std::pair(kind->health, kind->title.substr(0, 1)); });
    for (const EnemyKind* kind : kinds) {
        if (isKnown(*kind))
            addRow({.id = kind->name, .title = kind->title, .icon = "gEnemy_" + kind->name});
        else
            addRow({.id = kind->name, .title = "Undiscovered", .icon = std::string(unknownIcon)});
    }
}

// rows

void Encyclopedia::beginList(std::string_view title) {
    setTitle(*_listFrame, title, Palette::font_subHeading, Palette::gcol_uiTeal);
    _itemList->clearItems();
}

void Encyclopedia::addRow(const Row& row) {
    constexpr float insetStep = 30.0f;
    const float inset = row.inset * insetStep;
    auto& item = *screen->createCustomObject<UIO_EncyclopediaListItem>("");
    item.itemID = row.id;
    item.itemDisplayName = row.title;
    item.InitItem(_itemList->w() - inset - 2.0f * _itemList->margin, row.icon, row.title);
    _itemList->addItem(item);
    item.setLx(inset * 0.5f);
    _itemList->scroll.addButton(
        item, [this, &item] { choose(item); },
        {.sound = BruntkeepAssets::sfx().sfx_uiPositive, .growth = 1.1f, .grows = item.header().objTitle()});
}

void Encyclopedia::endList() {
    for (int index = 0; index < _itemList->numItems(); ++index) {
        const SceneObject& row = _itemList->item(index)->object();
        UI_Transition_Item::TemplateTextSlide(row, static_cast<float>(index) * 0.01f, 0.0f);
        UI_Transition_Item::Trigger(row, eTriggerType::intro);
    }
}
