// The service's texts in the player's language: content/data/serviceTexts.xml. Where there is none in his, it is
// English.
#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

class Translation {
public:
    // The device's: "en"; "zh_cn" and "zh_tw" tell the two ways of writing Chinese apart.
    static std::string GetSystemLanguage();
    static std::string languageCode(std::string_view language, std::string_view region);
    // With the region, where there is one: "pt_br". Texts are looked for under this first, then under the plain code.
    static std::string GetRegionalLanguage();
    static std::string getLanguageNameFromCode(std::string_view lang_code);  // a term; empty for an unknown code

    static std::string GetTranslation(std::string_view localisationTerm);  // "STRING_NOT_FOUND", with a warning
    static std::string GetTranslationIfAvailable(std::string_view localisationTerm);  // or the term itself
    static std::string OnStringNotFound(std::string_view term);

    // Fills {0}, {1} and so on; a parameter that is a term itself is translated.
    static std::string GetFormattedTranslation(std::string_view localisationTerm,
                                               std::initializer_list<std::string_view> parameters);
};
