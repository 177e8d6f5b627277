// The colours and fonts of the interface. Everything on the screen takes its colours from here.
#pragma once

#include <string_view>

#include "engine/math/Math.h"

// Holds font names and colours as compile-time constants, so they can be used at any moment, even
// while other statics are being set up. Colours are written either as shares from 0 to 1 or as
// bytes through fromBytes, and both give the same type.
struct Palette {
    static constexpr std::string_view font_heading = "font_Bruntkeep_heading";
    static constexpr std::string_view font_subHeading = "font_Bruntkeep_subHeading";
    static constexpr std::string_view font_body = "font_Bruntkeep_body";

    static constexpr Color white{1.0f, 1.0f, 1.0f, 1.0f};
    // In these four the colour channels shrink along with the last one, so a picture multiplied by
    // them gets darker as well as fainter.
    static constexpr Color gcol_transparency25{0.25f, 0.25f, 0.25f, 0.25f};
    static constexpr Color gcol_transparency50{0.5f, 0.5f, 0.5f, 0.5f};
    static constexpr Color gcol_transparency75{0.75f, 0.75f, 0.75f, 0.75f};
    static constexpr Color gcol_transparencyThird{0.33333334f, 0.33333334f, 0.33333334f, 0.33333334f};
    static constexpr Color gcol_healthRed = Color::fromBytes(236, 46, 45);
    static constexpr Color gcol_healthGreen = Color::fromBytes(49, 214, 62);
    static constexpr Color gcol_btnBlue = Color::fromBytes(30, 186, 233);
    static constexpr Color gcol_btnOrange = Color::fromBytes(248, 185, 75);
    static constexpr Color gcol_uiTeal = Color::fromBytes(30, 232, 191);
    static constexpr Color gcol_uiRed = Color::fromBytes(224, 61, 42);
    static constexpr Color gcol_dmgImpact = Color::fromBytes(220, 232, 48);
    static constexpr Color gcol_dmgEnergy = Color::fromBytes(0, 255, 248);
    static constexpr Color gcol_dmgFire = Color::fromBytes(225, 100, 31);
    static constexpr Color gcol_btnTextLabelDarkBlue = Color::fromBytes(18, 69, 128);
    static constexpr Color gcol_bgDarken = Color::fromBytes(60, 60, 60);
    static constexpr Color gcol_deepBlue = Color::fromBytes(6, 19, 53);
    static constexpr Color gcol_deepRed = Color::fromBytes(27, 2, 0);
    // These two copy the button colours, which must therefore be declared above them; a change
    // there changes these as well.
    static constexpr Color gcol_ref_passiveSkillColor = gcol_btnBlue;
    static constexpr Color gcol_ref_activeSkillColor = gcol_btnOrange;
    // Both HUD blues share one colour and differ in the last channel only, 0.5 against 0.1.
    static constexpr Color HUD_Blue{0.0f, 0.73f, 1.0f, 0.5f};
    static constexpr Color HUD_Blue_10A{0.0f, 0.73f, 1.0f, 0.1f};
};
