#include "service/core/ScreenStack.h"

#include <algorithm>
#include <utility>

#include "engine/log/Log.h"
#include "engine/resources/LowerCase.h"
#include "service/backend/FirebaseAnalyticsManager.h"

namespace {

// One name for both forms: "loginScreen_portrait" is "loginscreen".
std::string analyticsName(const ServiceScreen* screen) {
    if (!screen) return "";
    std::string name = lowerCase(screen->screenName());
    for (const std::string_view form : {"_portrait", "_landscape"})
        for (size_t place = name.find(form); place != std::string::npos; place = name.find(form))
            name.erase(place, form.size());
    return name;
}

}  // namespace

void ScreenStack::PushScreen(ServiceScreen& screen, bool isPopup, std::string_view screen_name,
                             std::string_view direction) {
    if (isOver()) return;
    Stack& stack = isPopup ? popupStack : mainScreenStack;
    if (!stack.empty()) {
        if (stack.back() == &screen && screen.isShown())
            return logWarning("Screen is being pushed twice; to prevent navigation errors this call will be ignored");
        if (!isPopup) stack.back()->hide();
    }
    const bool isFirst = stack.empty();
    stack.push_back(&screen);
    gameSpeed.set(0.0f);
    if (isFirst) tellGame(true);
    reportView(direction, isPopup ? "popup" : "main", screen_name.empty() ? analyticsName(&screen) : screen_name);
    screen.show();
    if (!isPopup)
        for (ServiceScreen* popup : popupStack) popup->comeForward();
}

void ScreenStack::PopScreen() {
    if (isOver()) return;
    const bool wasPopup = !popupStack.empty();
    Stack& stack = wasPopup ? popupStack : mainScreenStack;
    if (!stack.empty()) {
        ServiceScreen* closed = stack.back();
        stack.pop_back();
        closed->hide();
    }
    ServiceScreen* top = PeekScreen();
    reportView("pop", popupStack.empty() ? "main" : "popup", analyticsName(top));
    if (top && !wasPopup) top->show();
    settle();
}

void ScreenStack::ReplaceScreen(ServiceScreen& screen) {
    if (!mainScreenStack.empty()) {
        ServiceScreen* replaced = mainScreenStack.back();
        mainScreenStack.pop_back();
        replaced->hide();
    }
    PushScreen(screen, false, "", "replace");
}

void ScreenStack::DestroyScreen(ServiceScreen& screen) {
    Stack& stack = popupStack.empty() ? mainScreenStack : popupStack;
    const auto found = std::ranges::find(stack, &screen);
    if (found == stack.end()) return;
    const bool wasTop = found == stack.end() - 1;
    stack.erase(found);
    screen.hide();
    if (wasTop) {
        reportView("pop", popupStack.empty() ? "main" : "popup", analyticsName(PeekScreen()));
        if (&stack == &mainScreenStack && !stack.empty()) stack.back()->show();
    }
    settle();
}

void ScreenStack::ResetScreens() {
    for (ServiceScreen* screen : std::exchange(mainScreenStack, {})) screen->hide();
    for (ServiceScreen* popup : std::exchange(popupStack, {}))
        popup->isLastWord() ? popupStack.push_back(popup) : popup->hide();
    settle();
}

bool ScreenStack::isOver() const { return !popupStack.empty() && popupStack.back()->isLastWord(); }

ServiceScreen* ScreenStack::PeekScreen() const {
    if (!popupStack.empty()) return popupStack.back();
    return mainScreenStack.empty() ? nullptr : mainScreenStack.back();
}

bool ScreenStack::IsAnyScreenActive() const {
    return !mainScreenStack.empty() || !popupStack.empty() || otherViews > 0;
}

std::string ScreenStack::currentScreen() const {
    return otherViews > 0 ? last_screen_name : analyticsName(PeekScreen());
}

void ScreenStack::viewOpened() {
    ++otherViews;
    gameSpeed.set(0.0f);
    tellGame(true);
}

void ScreenStack::viewClosed() {
    --otherViews;
    settle();
}

void ScreenStack::settle() {
    if (IsAnyScreenActive()) return;
    gameSpeed.set(1.0f);
    tellGame(false);
}

void ScreenStack::reportView(std::string_view direction, std::string_view screen_class, std::string_view screen_name) {
    EmitEvent(ServiceEvents::screen_view{.count_stack_popup = CountPopup(),
                                         .count_stack_screen = CountScreen(),
                                         .direction = std::string(direction),
                                         .last_screen_class = last_screen_class,
                                         .last_screen_name = last_screen_name,
                                         .screen_class = std::string(screen_class),
                                         .screen_name = std::string(screen_name)});
    last_screen_class = screen_class;
    last_screen_name = screen_name;
}

void ScreenStack::SetProfileButtonActive(SceneObject* profileAnchor, SceneObject* inboxAnchor,
                                         std::optional<bool> shadow, std::optional<bool> shadowProfile,
                                         std::optional<bool> shadowInbox) {
    ServiceHub* hub = ServiceHub::instance;
    if (!hub) return;
    hub->setProfileButton(profileAnchor, shadowProfile.value_or(shadow.value_or(false)));
    hub->setInboxButton(inboxAnchor, shadowInbox.value_or(shadow.value_or(false)));
}
