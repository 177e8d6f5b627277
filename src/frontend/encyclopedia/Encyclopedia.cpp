#include "frontend/encyclopedia/Encyclopedia.h"

#include <fmt/format.h>

#include "engine/log/Log.h"
#include "engine/resources/Resources.h"
#include "framework/screens/UI_Transition_Item.h"
#include "framework/tools/RVTools.h"
#include "framework/widgets/PanelParts.h"
#include "frontend/base/UI_Screen_BaseBruntkeepMenuScreen.h"
#include "frontend/encyclopedia/UIO_EncyclopediaListItem.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

constexpr std::string_view folder = "Encyclopedia", firstMenu = "/Encyclopedia";

constexpr float beforeTheList = -100.0f;  // which keeps fingers off what lies around it

std::string_view lastPart(std::string_view path) { return path.substr(path.rfind('/') + 1); }

}  // namespace

void Encyclopedia::InitEncyclopedia(UI_Screen_BaseBruntkeepMenuScreen& owner) {
    screen = owner;
    createListFrame();
    createEntryFrame();
    _currentItemPath = firstMenu;
    GetEncyclopediaItem(nullptr);
    UI_Transition_Item::TemplatePanel({&_entryFrame->object(), &_listFrame->object()});
}

void Encyclopedia::createListFrame() {
    _listFrame = screen->createCustomObject<UIO_SlicedPanel>("List Frame");
    _listFrame->initObject("gFrameWithTitle", "TOPICS", 0.75f * screen->GetPanelHalfWidth(),
                           screen->GetFullPanelHeight(), Palette::gcol_uiTeal);
    const float margin = screen->innerPaddingSide() * 2.0f;
    _listFrame->object().setParent(&object());
    _listFrame->object().setPosition({screen->rightBorder() - _listFrame->w2() - margin,
                                      screen->bottomBorder() + _listFrame->h2() + margin, -100.0f});

    _btnBack = createFadingSprite(*screen, "gBtnListBack");
    _btnBack->object().setParent(&_listFrame->object());
    _btnBack->baseScale = Vec3(0.9f);
    _btnBack->object().setLocalScale(_btnBack->baseScale);
    _btnBack->object().setLocalPosition(
        {_listFrame->w2() - _btnBack->w2(), _listFrame->h2() - _btnBack->h2(), beforeTheList});
    onClick(*_btnBack, [this] { ListGoBack(); }, {.sound = BruntkeepAssets::sfx().sfx_uiNegative, .reach = 1.5f});

    constexpr float edge = 5.0f;
    const float height = _listFrame->h() - _listFrame->titleBarHeight() - edge;
    _itemList = screen->createCustomObject<UIO_VerticalItemList>("topics");
    _itemList->object().setParent(&_listFrame->object());
    _itemList->object().setLocalPosition({0.0f, edge - _listFrame->h2() + height * 0.5f, -5.0f});
    _itemList->gap = _itemList->margin = 7.0f;
    _itemList->build(_listFrame->w() - 2.0f * edge, height);
}

void Encyclopedia::createEntryFrame() {
    const float margin = screen->innerPaddingSide() * 2.0f;
    _entryFrame = screen->createCustomObject<UIO_SlicedPanel>("Entry Frame");
    _entryFrame->initObject("gFrameWithTitle", "-",
                            screen->width() - _listFrame->w() - screen->innerPaddingSide() - 2.0f * margin,
                            screen->GetFullPanelHeight(), Palette::gcol_btnBlue, 0.0f, 0.0f, Palette::font_heading);
    _entryFrame->object().setParent(&object());
    _entryFrame->object().setPosition({screen->leftBorder() + _entryFrame->w2() + margin, _listFrame->y(), -50.0f});

    _entryContent = screen->createCustomObject<RVBaseObject>("Entry Content");
    _entryContent->object().setParent(&_entryFrame->object());
    _entryContent->LPZ();
    _entryContent->setW(_entryFrame->w());
    _entryContent->setH(_entryFrame->h());
}

void Encyclopedia::setTitle(UIO_SlicedPanel& frame, std::string_view title, std::string_view font, const Color& color) {
    frame.objTitle()->setString(RVTools::ToUpper(title), font, color);
}

// the way through the topics

void Encyclopedia::choose(const UIO_EncyclopediaListItem& item) {
    if (item.itemID == chosenID) return;
    if (_currentContentList == ContentList::INVALID) {
        if (!GetEncyclopediaItem(&item)) return;
        screen->startPage();
    } else {
        chosenID = item.itemID;
        DisplayContentInformation(item);
    }
    markChosen();
}

bool Encyclopedia::GetEncyclopediaItem(const UIO_EncyclopediaListItem* item) {
    // The item goes with the list that it may open.
    const std::string id = item ? item->itemID : "", name = item ? item->itemDisplayName : "";
    const std::string path = fmt::format("{}{}{}{}", folder, _currentItemPath, item ? "/" : "", id);
    const std::optional<std::string> text = Resources::text(path);
    if (!text) {
        logError("Failed to find encyclopedia entry for {} (Path: {}", name, path);
        return false;
    }
    const std::optional<XmlElement> document = parseXml(*text, path);
    if (!document) return false;
    if (document->children.empty()) {
        logError("Invalid XML file");
        return false;
    }
    logInfo("Loaded encyclopedia element {} (Path: {}", name, path);

    chosenID = id;
    setTitle(*_entryFrame, lastPart(path), Palette::font_heading, Palette::gcol_btnBlue);
    RemoveEntryContents();
    for (const XmlElement& part : document->children) {
        if (part.name == "MenuList") {
            DisplayMenuList(*document, item ? name : "Topics");
            if (item) _currentItemPath += "/" + id;
        } else if (part.name == "ContentList") {
            DisplayContentList(part, name);
        } else if (part.name == "Content") {
            DisplayEncyclopediaInformation(*document);
        }
    }
    _btnBack->object().setActive(!path.ends_with(folder));
    return true;
}

void Encyclopedia::GetPreviousPath() {
    if (_currentContentList != ContentList::INVALID) {
        _currentContentList = ContentList::INVALID;
        return;
    }
    _currentItemPath.resize(_currentItemPath.rfind('/'));
    if (_currentItemPath.empty()) _currentItemPath = firstMenu;
}

void Encyclopedia::ListGoBack() {
    GetPreviousPath();
    if (GetEncyclopediaItem(nullptr)) screen->startPage();
}

void Encyclopedia::markChosen() {
    for (int index = 0; index < _itemList->numItems(); ++index) {
        auto& row = static_cast<UIO_EncyclopediaListItem&>(*_itemList->item(index));
        row.ColorItem(row.itemID == chosenID ? Palette::gcol_btnOrange : Palette::gcol_uiTeal);
    }
}

// the entry

void Encyclopedia::RemoveEntryContents() {
    rememberTurn();
    for (RVBaseObject* part : _entryContent->object().getAllBelow<RVBaseObject>(Search::InactiveToo))
        if (part != _entryContent && part->isAlive()) part->destruct();
}

void Encyclopedia::DisplayContentInformation(const UIO_EncyclopediaListItem& item) {
    RemoveEntryContents();
    setTitle(*_entryFrame, item.itemDisplayName, Palette::font_heading, Palette::gcol_btnBlue);
    switch (_currentContentList) {
        case ContentList::Heroes: return DisplayHeroClass(item.itemID);
        case ContentList::Towers: return DisplayTower(item.itemID, 1);
        default: return DisplayEnemy(item.itemID);
    }
}
