#include "service/messaging/RichInboxPost.h"

#include <algorithm>
#include <fmt/format.h>

#include "engine/platform/Device.h"
#include "service/backend/SafeLink.h"

const std::vector<RichInboxPostBlock>& PostTranslation::Blocks() const {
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
    const PostTranslation* best = &translations.front();
    for (const PostTranslation& translation : translations) {
        if (translation.languageCode == languageCode) return translation;
        if (translation.languageCode == "en") best = &translation;
    }
    return *best;
}

bool RichInboxPost::isIn(std::string_view category) const {
    return std::ranges::find(categories, category) != categories.end();
}

bool RichInboxPost::isComplete() const {
    return !group.empty() && version != 0 && !status.empty() && startDatetime != 0 && endDatetime != 0 &&
           !translations.empty();
}
