/*
 * Chooses which translation of a post a player gets, splits its body into blocks when they are
 * first needed, and passes on presses of buttons and links. GetTranslation() usually comes first;
 * the translation it returns then serves Blocks(), lastLink() and press().
 */
#include "service/messaging/RichInboxPost.h"

#include <algorithm>
#include <fmt/format.h>

#include "engine/platform/Device.h"
#include "service/backend/SafeLink.h"

const std::vector<RichInboxPostBlock>& PostTranslation::Blocks() const {
    // The result is kept for good, so the body must be complete before the first call; later
    // changes to it do not show.
    if (!blocks) blocks = readBlocks(body, fmt::format("{} {}", languageCode, subject));
    return *blocks;
}

std::string PostTranslation::lastLink() const {
    std::string link;
    for (const RichInboxPostBlock& block : Blocks())
        if (const ButtonBlock* button = std::get_if<ButtonBlock>(&block)) link = button->Url;
    return link;
}

void PostTranslation::press(const std::string& link) const {
    if (handleOpenUrl && isSafeLink(link)) Device::openLink(link);
    if (OnButtonClick) OnButtonClick(link);
}

const PostTranslation& RichInboxPost::GetTranslation(std::string_view languageCode) const {
    const std::string_view plain = plainLanguage(languageCode);
    const PostTranslation* best = &translations.front();
    // Starting at 1 keeps the first translation until an English or closer one turns up; among
    // equals the later one wins. Asked for "pt-br", "en" scores 1, "pt-pt" 2 and "pt" 3.
    int closest = 1;
    for (const PostTranslation& translation : translations) {
        const std::string& code = translation.languageCode;
        if (code == languageCode) return translation;
        const int closeness = code == plain ? 3 : plainLanguage(code) == plain ? 2 : code == "en" ? 1 : 0;
        if (closeness < closest) continue;
        closest = closeness;
        best = &translation;
    }
    return *best;
}

std::string_view plainLanguage(std::string_view languageCode) { return languageCode.substr(0, languageCode.find('-')); }

bool RichInboxPost::isIn(std::string_view category) const {
    return std::ranges::find(categories, category) != categories.end();
}

bool RichInboxPost::isComplete() const {
    return !group.empty() && version != 0 && !status.empty() && startDatetime != 0 && endDatetime != 0 &&
           !translations.empty();
}
