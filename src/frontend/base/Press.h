// How buttons answer a finger: they grow while it is on them, and act when it leaves them from there.
#pragma once

#include "framework/screens/RVUIInteraction.h"

// What a button's handler asks first: it shows the press, and tells whether the button was clicked just now.
//
//     void UI_Screen_MainMenu::startGame(RVUIInteraction& interaction) {
//         if (!wasClicked(interaction, 1.05f)) return;
//         UI_MenuSystem::instance()->openUIScreen("saveSlot");
//     }
//
// The control itself grows to that scale unless another object is to do it in its place. Register the handler for all
// phases. A made-up interaction without a control is a click.
bool wasClicked(RVUIInteraction& interaction, float pressScale, RVBaseObject* grows = nullptr);
