// Small things that several screens of the service have.
#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "framework/widgets/UIO_RichText.h"
#include "framework/widgets/UIO_TextButton.h"

// Beside a field: whether it is filled in well.
class conditionCheck : public RVBaseObject {
public:
    void build();  // shows nothing at first

    void setCondition(bool isWell);
    void setError();  // something else is wrong with it
    void hide();

private:
    void show(const RVBaseObject* mark);

    Ref<RVBaseObject> well, wrong, errorRed;
};

// How far somebody has come on his way: a row of short bars, those behind him bright.
class stepsBar : public RVBaseObject {
public:
    void build(int steps, int done);
};

// A text that names the game where it says {0}.
class gameNameFormat : public UIO_RichText {
public:
    void build(std::string_view GAMENAME, const RichTextLook& look);  // a term of the translation
};

// Leads to the answers to common questions, and tells which version of the game asks.
class customerSupportButton : public RVBaseObject {
public:
    void build(float width, ListScroll* scroll = nullptr);
    static bool hasPlace();  // else nobody answers, and there is no need for the button
    static void OpenCustomerSupport();
    inline static std::function<void()> helpDeskShowFaqsCallback;  // in the service's own app, which has them itself

    static std::string versionNumber();  // of the game, and (of the service)

private:
    Ref<UIO_TextButton> button;
    Ref<UIO_RichText> version;
};

// Leads to a game in the store of this device.
class storeRedirectButton : public UIO_TextButton {
public:
    void build(std::string_view label, const std::string& storeURL, const Look& look);
};
