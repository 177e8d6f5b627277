/*
 * Looks up the service's texts by term in a map that is filled on first use with one text per
 * term, already chosen for the device's language. The public functions differ in what they give
 * for a missing term: a marker with a warning, or the term itself. Formatting builds on the
 * second, so plain words can serve as parameters.
 */
#include "service/core/Translation.h"

#include <filesystem>
#include <fmt/args.h>
#include <fmt/format.h>
#include <map>
#include <optional>

#include "engine/log/Log.h"
#include "engine/platform/Device.h"
#include "engine/resources/LowerCase.h"
#include "engine/resources/Resources.h"

namespace {

using Texts = std::map<std::string, std::string, std::less<>>;  // by term

constexpr std::string_view file = "data/serviceTexts";

// Only logs; the text is used all the same. Any attribute but term has to be a code that
// getLanguageNameFromCode knows.
void checkAttributes(const XmlElement& text) {
    for (const auto& [name, value] : text.attributes)
        if (name != "term" && Translation::getLanguageNameFromCode(name).empty())
            logError("{}:{}: there is no language '{}'", file, text.line, name);
    if (!text.attribute("en")) logError("{}:{}: this text isn't there in English", file, text.line);
}

Texts readTexts() {
    Texts texts;
    const std::optional<XmlElement> all = Resources::xml(file);
    if (!all) {
        logError("{}: the service has no texts", file);
        return texts;
    }
    for (const XmlElement& text : all->children) {
        checkAttributes(text);
        // Goes from general to specific, each step keeping the previous text if it finds none: for
        // "pt" in "BR" the English text gives way to "pt", and that to "pt_br".
        std::string_view inHisLanguage = text.attribute("en", "");
        for (const std::string& language : {Translation::GetSystemLanguage(), Translation::GetRegionalLanguage()})
            inHisLanguage = text.attribute(language, inHisLanguage);
        // try_emplace keeps the first text of a repeated term; the later one is only reported.
        const bool isNew = texts.try_emplace(std::string(text.attribute("term", "")), inHisLanguage).second;
        if (!isNew) logError("{}: '{}' stands there twice", file, text.attribute("term", ""));
    }
    return texts;
}

std::optional<std::string> find(std::string_view term) {
    static std::filesystem::path readFrom;  // tests have contents of their own
    static Texts texts;
    // Reads again only when the content folder changes. A new device language alone doesn't
    // refresh the map, and a missing file isn't tried again on each lookup.
    if (readFrom != Resources::folder()) {
        readFrom = Resources::folder();
        texts = readTexts();
    }
    const auto found = texts.find(term);
    return found == texts.end() ? std::nullopt : std::optional(found->second);
}

}  // namespace

std::string Translation::GetSystemLanguage() { return languageCode(Device::language(), Device::region()); }

std::string Translation::GetRegionalLanguage() {
    const std::string language = GetSystemLanguage(), region = Device::region();
    // Chinese codes already reflect the region; adding it would turn "zh_cn" into "zh_cn_cn".
    return region.empty() || language.starts_with("zh") ? language : lowerCase(language + "_" + region);
}

// Only Chinese depends on the region: "zh" with "HK" gives "zh_tw", with "SG" "zh_cn", and with
// any other region plain "zh".
std::string Translation::languageCode(std::string_view language, std::string_view region) {
    if (language != "zh") return std::string(language);
    for (const std::string_view traditional : {"TW", "HK", "MO"})
        if (region == traditional) return "zh_tw";
    for (const std::string_view simplified : {"CN", "SG"})
        if (region == simplified) return "zh_cn";
    return "zh";
}

std::string Translation::getLanguageNameFromCode(std::string_view lang_code) {
    static const std::map<std::string_view, std::string_view> names = {
        {"en", "English"},
        {"fr", "French"},
        {"it", "Italian"},
        {"de", "German"},
        {"es", "Spanish"},
        {"pt_pt", "Portuguese"},
        {"ru", "Russian"},
        {"pl", "Polish"},
        {"ar", "Arabic"},
        {"ja", "Japanese"},
        {"ko", "Korean"},
        {"zh_cn", "Chinese (Simplified)"},
        {"zh_tw", "Chinese (Traditional)"},
    };
    const auto name = names.find(lang_code);
    // Gives a term such as "Language_names/French", which still has to be translated.
    return name == names.end() ? "" : fmt::format("Language_names/{}", name->second);
}

std::string Translation::GetTranslation(std::string_view localisationTerm) {
    const std::optional<std::string> text = find(localisationTerm);
    return text ? *text : OnStringNotFound(localisationTerm);
}

std::string Translation::OnStringNotFound(std::string_view term) {
    // An empty term means no text was wanted, so there is neither marker nor warning.
    if (term.empty()) return "";
    logWarning("Missing String: {}", term);
    return "STRING_NOT_FOUND";
}

std::string Translation::GetTranslationIfAvailable(std::string_view localisationTerm) {
    return find(localisationTerm).value_or(std::string(localisationTerm));
}

std::string Translation::GetFormattedTranslation(std::string_view localisationTerm,
                                                 std::initializer_list<std::string_view> parameters) {
    const std::string format = GetTranslationIfAvailable(localisationTerm);
    // The number of parameters is known only at run time. The store keeps its own copies of the
    // strings, so the temporaries may go.
    fmt::dynamic_format_arg_store<fmt::format_context> texts;
    for (const std::string_view parameter : parameters) texts.push_back(GetTranslationIfAvailable(parameter));
    // A text that asks for {1} when one parameter was given throws here; the player then sees the
    // unfilled text.
    try {
        return fmt::vformat(format, texts);
    } catch (const fmt::format_error& error) {
        logError("failure formatting: {}", format);
        logError(" {}", error.what());
        return format;
    }
}
