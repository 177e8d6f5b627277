// The last error or notice that was put in front of the player, for events that tell how he went on. Screens set it
// just before they show one: a term of the translation, or a text.
#pragma once

#include <string>
#include <string_view>

#include "service/core/Translation.h"

class LastErrorShown {
public:
    static void setTerm(std::string_view shown) {
        term = shown;
        text = Translation::GetTranslationIfAvailable(shown);
    }
    static void setText(std::string_view shown) {
        term.clear();
        text = shown;
    }
    static const std::string& get() { return term.empty() ? text : term; }

private:
    inline static std::string term, text;
};
