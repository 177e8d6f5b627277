/*
 * Decides which posts a player sees and puts posts in order. filterPosts keeps each post for which
 * reasonToHide finds no reason; the version check goes through passesVersionFilter, which compares
 * versions as single numbers. Where the player's country, language or platform is empty, or a
 * version can't be read, that check lets the post pass. Nothing is remembered between calls.
 */
#include "service/messaging/PostFilter.h"

#include <algorithm>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <tuple>

#include "engine/resources/Xml.h"

namespace {

template <class List, class Entry>
bool contains(const List& list, const Entry& entry) {
    return std::ranges::find(list, entry) != list.end();
}

// Why this player doesn't see it; empty if he does.
std::string reasonToHide(const RichInboxPost& post, const RichInboxFetchOptions& player) {
    // The first reason found is the one that gets logged. Both ends of the period belong to it: a
    // post is still shown at exactly endDatetime.
    if (post.status != "live") return fmt::format("status: status={}", post.status);
    if (player.UtcTimeSeconds < post.startDatetime)
        return fmt::format("startDatetime: startDatetime={}", post.startDatetime);
    if (player.UtcTimeSeconds > post.endDatetime) return fmt::format("endDatetime: endDatetime={}", post.endDatetime);
    // If the filter is on, a list that is there but empty hides the post from each player whose
    // country is given.
    if (!player.CountryCode.empty() && post.isFilteredByCountries && post.filteringCountries &&
        !contains(*post.filteringCountries, player.CountryCode))
        return fmt::format("country: country={}", player.CountryCode);

    const auto isPlayersLanguage = [&](const PostTranslation& translation) {
        return plainLanguage(translation.languageCode) == plainLanguage(player.LanguageCode);
    };
    if (!player.LanguageCode.empty() && post.isFilteredByLanguages &&
        std::ranges::none_of(post.translations, isPlayersLanguage))
        return fmt::format("language: language={}", player.LanguageCode);

    if (!player.Platform.empty() && !post.platforms.empty()) {
        if (player.Platform != "Android" && player.Platform != "iOS")
            logWarning("[QVX+] FilterPosts() unknown platform: {}, platform filtering is disabled.", player.Platform);
        else if (!contains(post.platforms, player.Platform))
            return fmt::format("platform: post_platforms={} filter_platform={}", fmt::join(post.platforms, ","),
                               player.Platform);
    }
    if (!passesVersionFilter(post.gameVersion, player.AppVersion))
        return fmt::format("version: version={}", post.gameVersion);
    return {};
}

// 1.2.3 is 1002003. None if a part is no number, or if there are too many of them.
std::optional<int64_t> versionNumber(std::string_view version) {
    int64_t number = 0;
    for (bool isLast = false; !isLast;) {
        // This has to be asked before takeUpTo takes the dot away. For 1.2.3 the number grows from
        // 1 to 1002 to 1002003.
        isLast = version.find('.') == version.npos;
        const std::optional<int> part = parseInt(takeUpTo('.', version));
        constexpr int64_t partWeight = 1000;
        if (!part || __builtin_mul_overflow(number, partWeight, &number) ||
            __builtin_add_overflow(number, int64_t(*part), &number))
            return std::nullopt;
    }
    return number;
}

}  // namespace

Posts filterPosts(const Posts& posts, const RichInboxFetchOptions& player) {
    // The posts are shared with the input, not copied, and keep its order.
    Posts shown;
    for (const auto& post : posts)
        if (const std::string reason = reasonToHide(*post, player); reason.empty())
            shown.push_back(post);
        else
            logInfo("[QVX+] FilterPosts() filtered by {} id={} group={} version={} title={}", reason, post->id,
                    post->group, post->version, post->title);
    return shown;
}

void sortPosts(Posts& posts) {
    const auto rank = [](const auto& post) { return std::tie(post->sortOrder, post->startDatetime, post->id); };
    // Greater comes first in all three fields, the id included. Posts that are equal in all of
    // them keep their order.
    std::ranges::stable_sort(posts, [&](const auto& left, const auto& right) { return rank(left) > rank(right); });
}

bool passesVersionFilter(std::string_view filter, std::string_view appVersion) {
    const bool isLeast = filter.starts_with(">="), isLimit = filter.starts_with("<");
    if (!isLeast && !isLimit) return true;
    filter.remove_prefix(isLeast ? 2 : 1);
    // An operator without a version lets every game pass, without a warning.
    if (filter.empty()) return true;

    const std::optional<int64_t> wanted = versionNumber(filter), own = versionNumber(appVersion);
    if (!wanted) logWarning("[QVX+] Incorrect appVersion filter value ({}): it is no version", filter);
    if (!own) logWarning("[QVX+] The game's own version ({}) is no version", appVersion);
    if (!wanted || !own) return true;
    // As numbers, 1.10.0 passes ">=1.2.0" with 1010000 against 1002000, which a comparison of the
    // texts would refuse. "<1.2.0" shuts out 1.2.0 itself.
    return isLeast ? *own >= *wanted : *own < *wanted;
}
