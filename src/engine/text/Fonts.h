// The content's fonts and the device's, as Pango reads them.
//
// Below Pango all threads share the same fonts, and one that lays out a text while another draws can wait for it for
// ever. So only one thread at a time has a desk; the others wait for theirs, in turn.
#pragma once

#include <pango/pangocairo.h>

#include "engine/routines/Turns.h"
#include "engine/text/Markup.h"

class TypeDesk {
public:
    TypeDesk();

    PangoContext* context() const;
    float sizeOf(const RichTextLook& look) const;  // of its letters, in units
    // Freed by who asks.
    PangoFontDescription* describe(const RichTextLook& look, const TextStyle& style) const;

private:
    struct Tools;
    static const Tools& currentTools();

    Turns::Turn turn;  // first: the tools are looked up in it
    const Tools& tools;
};
