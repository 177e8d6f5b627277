// The base of all the game's screens: the header with the back button and the player's money, the room below it, and
// the pop-ups that any screen can open.
#pragma once

#include <deque>
#include <functional>
#include <string>
#include <string_view>

#include "framework/screens/RVSpriteString.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/widgets/Questions.h"
#include "frontend/widgets/UIO_BaseUnlockCell.h"
#include "frontend/widgets/UIO_CurrencyClip.h"

class UIO_OptionsPopup;
enum class ENUM_INPUTMODE;

class UI_Screen_BaseBruntkeepMenuScreen : public RVUIScreenBase {
public:
    void openScreen() override;  // with its tune

    // header; building it again replaces it
    void createBaseElementsWithScreenTitle(std::string_view title, bool showMoneyObjects, bool showSkillPoints);

    // parts of the header, if it was built with them
    void UpdateCurrency(int coins, int gems);
    void showCurrency();
    void hideCurrency();
    void setSkillPoints(int points);
    void showSkillPoints();
    void hideSkillPoints();

    // room for panels
    float GetFullPanelHeight() const;  // below the header; 0 without one
    float GetPanelHalfWidth() const;   // two side by side
    float GetPanelThirdWidth() const;  // three

    // An object of that kind with a button on it, as large as the button.
    template <class Kind>
    Kind* createTypedLabeledRectangularBtn(std::string_view label, const ButtonLook& look = {});

    // the screen's questions and messages
    using Confirmation = Question;
    void createConfirmationPopup(const Confirmation& confirmation) { questions.ask(confirmation); }
    void createSingleButtonPopup(std::string_view header, std::string_view message, std::string_view buttonText,
                                 std::function<void()> callback = {});  // at once, without moving in
    bool isConfirmationOpen() const { return questions.isOpen(); }
    void cancelConfirmation() { questions.cancel(); }  // without an answer, as the back key does

    // Pop-ups about heroes; there is one at a time (HeroPopups.cpp).
    void CheckHeroFreeRevive();  // for who can't pay and has hardly anybody left; tells him of each
    void createWeaponUnlockPopup(const HeroRecord& hero, GE_BaseWeapon& weapon, UIO_BaseUnlockCell::Answers answers);
    void createArmourUnlockPopup(const HeroRecord& hero, GE_BaseArmour& armour, UIO_BaseUnlockCell::Answers answers);
    void createSkillUnlockPopup(const HeroRecord& hero, UIO_BaseUnlockCell::Answers answers);
    bool isUnlockPopupOpen() const { return bool(_newUnlockBox); }
    void closeUnlockPopup();
    virtual void reviveHero(std::string_view heroName);  // for gems; nothing happens without them

    // options: sound, music and gore
    void CreateOptionsPopup(bool movesIn = true);
    void CloseOptions();  // and stores them
    bool isOpenOptionsMenu() const;

    // for buttons that any screen may have; the first two close the options
    void OpenLeaderboard();
    void OpenGameCenter();    // the platform's achievements
    void setInputModeLeft();  // a click selects
    void setInputModeRTS();   // the right button gives orders

protected:
    virtual void playTune() const;  // the menus share one

    static bool buyRevival(std::string_view heroName);  // false if the player can't, or need not
    void showNextRevived();                             // closes the pop-up about a hero

    Ref<RVBaseObject> baseElementContainer;  // holds the header
    Ref<RVSpriteString> _screenTitle;
    Ref<RVBaseObject> _btnBack;
    Ref<UIO_CurrencyClip> _currencyClip;
    Ref<RVBaseObject> _skillCircle;
    Ref<RVSpriteString> _skillPoints, _skillTitle;
    Ref<RVBaseObject> _btnLeft, _btnRTS;  // of a screen that offers both input modes; they show the chosen one

private:
    void createFreeRevivePopup(const HeroRecord& hero);
    template <class Cell>
    Cell& openUnlockPopup();
    void showUnlockPopup();

    void createCurrencyClip();
    void fitTitle();  // beside the money and the skill points
    void createSkillPoints();
    void chooseInputMode(ENUM_INPUTMODE mode);

    Questions questions{*this};
    Ref<UIO_OptionsPopup> _optionsBox;
    Ref<RVBaseObject> _newUnlockBox;
    std::deque<HeroRecord> heroesToRevive;  // of whom the player has to hear yet
};

template <class Kind>
Kind* UI_Screen_BaseBruntkeepMenuScreen::createTypedLabeledRectangularBtn(std::string_view label,
                                                                          const ButtonLook& look) {
    Kind* made = createCustomObject<Kind>("LabelButton" + std::string(label));
    RVBaseObject* button = createLabeledRectangularBtn(label, look);
    button->object().setParent(&made->object());
    button->LPZ();
    made->setW(button->w());
    made->setH(button->h());
    return made;
}
