// The content's fonts and the device's, as Pango reads them. What texts are set with is no thing for two threads at
// once, so each takes a desk of its own and gives it back.
#pragma once

#include <memory>
#include <pango/pangocairo.h>
#include <string>

#include "engine/text/Markup.h"

struct FontFamily;  // of the content: fonts/<name>.xml

class TypeDesk {
public:
    TypeDesk();
    ~TypeDesk();
    TypeDesk(const TypeDesk&) = delete;
    TypeDesk& operator=(const TypeDesk&) = delete;

    PangoContext* context() const;
    float sizeOf(const RichTextLook& look) const;  // of its letters, in units
    // Freed by who asks.
    PangoFontDescription* describe(const RichTextLook& look, const TextStyle& style) const;

private:
    struct Tools;
    std::unique_ptr<Tools> tools;

    friend struct TypeWorkshop;
};
