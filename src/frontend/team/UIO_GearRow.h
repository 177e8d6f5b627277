// A row of a shop: a weapon or a suit, its price and its figures. Opened by a tap it tells more, and has the button
// that buys or equips the piece.
#pragma once

#include <functional>
#include <string>

#include "framework/widgets/UIO_VerticalItemList.h"
#include "gamedata/player/Progress.h"

class GE_BaseArmour;
class GE_BaseWeapon;

std::string gearIconNamed(const std::string& sprite);  // or the one that stands for all missing ones

class UIO_GearRow : public UIO_ListItem {
public:
    struct Offer {
        std::string title, icon;
        Price price;
        bool isExclusive = false;  // a gift, whatever it would cost
        std::string_view exclusiveMark = "";
        bool isOwned = false, isEquipped = false;

        bool isFree() const { return isExclusive || isOwned || isEquipped; }
        Price toPay() const { return isFree() ? Price{} : price; }
    };
    // take: buys the piece if need be, and equips it.
    void build(UIO_VerticalItemList& list, const Offer& offer, std::function<void()> take);
    void showFigures(const GE_BaseWeapon& weapon);
    void showFigures(const GE_BaseArmour& armour);

    std::function<void()> whenOpened, whenClosed;

protected:
    void onOpened() override;
    void onClosed() override;

private:
    void createPrice(const Offer& offer);
    void createButton(UIO_VerticalItemList& list, const Offer& offer, std::function<void()> take);
    RVBaseObject& addIcon(std::string_view sprite, Vec2 leftMiddle, const Color& color);
    float write(std::string_view text, float top, std::string_view font, const Color& color);  // returns its end
    void endAt(float bottom);  // of what shows when open

    Ref<RVBaseObject> _itemIcon, button;
};
