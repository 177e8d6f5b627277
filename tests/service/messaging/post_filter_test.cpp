/*
 * Checks which inbox posts a player gets to see, how version filters compare, in which order posts
 * are sorted and which translation is chosen. The filter cases all start from the same live post
 * and a player whom it suits, and a row then spoils or bends that match before filterPosts runs.
 * The other tests feed short tables or lists to passesVersionFilter, sortPosts and GetTranslation.
 * Nothing here needs a running engine or a server.
 */
#include <functional>
#include <gmock/gmock.h>

#include "service/messaging/PostFilter.h"

namespace {

using testing::ElementsAre;

// Gives a post that is live from second 100 to second 200 and has an English translation, so a
// player at second 150 who reads "en" passes. Tests alter the returned object in place.
std::shared_ptr<RichInboxPost> post(std::string id) {
    RichInboxPost made{.id = std::move(id), .status = "live", .startDatetime = 100, .endDatetime = 200};
    made.translations.emplace_back().languageCode = "en";
    return std::make_shared<RichInboxPost>(std::move(made));
}

TEST(PostFilter, EachPlayerSeesWhatIsMeantForHim) {
    struct Case {
        const char* what;
        bool isShown;
        // Gets both the post and the player, because some rows need a change on either side.
        std::function<void(RichInboxPost&, RichInboxFetchOptions&)> change;
    };
    const Case cases[] = {
        {"as it is", true, [](auto&, auto&) {}},
        {"a draft", false, [](auto& post, auto&) { post.status = "draft"; }},
        {"live in another spelling", false, [](auto& post, auto&) { post.status = "Live"; }},
        {"its first second", true, [](auto&, auto& player) { player.UtcTimeSeconds = 100; }},
        {"too early", false, [](auto&, auto& player) { player.UtcTimeSeconds = 99; }},
        {"its last second", true, [](auto&, auto& player) { player.UtcTimeSeconds = 200; }},
        {"too late", false, [](auto&, auto& player) { player.UtcTimeSeconds = 201; }},
        {"another country", false,
         [](auto& post, auto&) {
             // The player's country is "au". Neither "AU" nor "nz" equals that, so the post stays
             // hidden: the list names who may see it, and upper and lower case differ.
             post.isFilteredByCountries = true;
             post.filteringCountries = {"AU", "nz"};
         }},
        {"a list of no countries", false,
         [](auto& post, auto&) {
             post.isFilteredByCountries = true;
             // Makes a list that is there but empty, which lets nobody in. The row after next
             // leaves the list out altogether, and then everybody passes.
             post.filteringCountries.emplace();
         }},
        {"no list of countries", true, [](auto& post, auto&) { post.isFilteredByCountries = true; }},
        {"a country that doesn't count", true, [](auto& post, auto&) { post.filteringCountries = {"nz"}; }},
        {"an unknown country", true,
         [](auto& post, auto& player) {
             post.isFilteredByCountries = true;
             player.CountryCode.clear();
         }},
        {"another language", false,
         [](auto& post, auto& player) {
             // The post names no languages besides those of its translations. It has "en" alone,
             // so a reader of "de" is turned away.
             post.isFilteredByLanguages = true;
             player.LanguageCode = "de";
         }},
        {"one of its languages", true, [](auto& post, auto&) { post.isFilteredByLanguages = true; }},
        {"another region of its language", true,
         [](auto& post, auto& player) {
             post.isFilteredByLanguages = true;
             // There is no "en-gb" translation, but "en" is the same language, and that is enough
             // for the filter.
             player.LanguageCode = "en-gb";
         }},
        {"another platform", false, [](auto& post, auto&) { post.platforms = {"iOS"}; }},
        {"a platform that nobody knows", true,
         [](auto& post, auto& player) {
             post.platforms = {"iOS"};
             // "Android" fails against a list of "iOS", yet a platform outside the known ones
             // passes the same list.
             player.Platform = "Toaster";
         }},
        {"a newer game", false, [](auto& post, auto&) { post.gameVersion = ">=1.6.0"; }},
    };
    for (const Case& one : cases) {
        // Post and player are made anew in each round, since the change alters them and would
        // otherwise leak into the next row.
        const auto tested = post("a");
        RichInboxFetchOptions player{.UtcTimeSeconds = 150,
                                     .LanguageCode = "en",
                                     .CountryCode = "au",
                                     .Platform = "Android",
                                     .AppVersion = "1.5.3"};
        one.change(*tested, player);
        // One post goes in, so the size of the result is 1 if it is shown and 0 if not.
        EXPECT_EQ(filterPosts({tested}, player).size(), one.isShown ? 1u : 0u) << one.what;
    }
}

TEST(PostFilter, VersionsCompareAsNumbers) {
    struct Case {
        const char *filter, *app;
        bool passes;
    };
    // With "<1.10.0" and "1.9.9" the middle parts decide: 9 is less than 10 as a number, though
    // not as text. "<2.0" lines up with the last two parts of "1.5.3", so it acts like 0.2.0 and
    // fails. What can't be used as a comparison lets the post through, as with ">=x", "<=1.0.0" or
    // an app called "nightly".
    const Case cases[] = {
        {">=1.5.0", "1.5.3", true},
        {"<1.5.3", "1.5.3", false},
        {"<1.10.0", "1.9.9", true},
        {">=1.10.0", "1.9.9", false},
        {"<2.0", "1.5.3", false},  // parts count from the last one
        {"<2.0.0", "1.5.3", true},
        {"1.0", "1.5.3", true},
        {"", "1.5.3", true},
        {">=x", "1.5.3", true},
        {"<=1.0.0", "1.5.3", true},
        {">=1.0.0", "nightly", true},
        {"<99999999.0.0", "1.5.3", true},
        {"<9999999.9.9.9.9.9.9.9.9", "1.5.3", true},
    };
    const LogCapture log;
    for (const Case& one : cases)
        EXPECT_EQ(passesVersionFilter(one.filter, one.app), one.passes) << one.filter << " for " << one.app;
}

TEST(PostFilter, TheOrderIsAlwaysTheSame) {
    // "top" wins by its sort order, then "later" by its later start. The other three tie on both
    // and fall back to their ids in descending byte order, where small letters come before
    // capitals: "b", "a", "B".
    Posts posts = {post("a"), post("B"), post("b"), post("later"), post("top")};
    posts[3]->startDatetime = 101;
    posts[4]->sortOrder = 5;
    sortPosts(posts);
    std::vector<std::string> ids;
    for (const auto& one : posts) ids.push_back(one->id);
    EXPECT_THAT(ids, ElementsAre("top", "later", "b", "a", "B"));
}

TEST(PostFilter, ATranslationIsAlwaysFound) {
    struct Case {
        std::vector<std::string> written;
        const char *wanted, *found;
    };
    // An exact code wins. Next comes the bare language, even if another region stands before it,
    // as "pt" beats "pt-pt" for "pt-br"; then another region of the same language, as "es-es" for
    // "es-419". After these comes "en", and without that the first translation written.
    const Case cases[] = {
        {{"fr", "en", "de"}, "de", "de"},
        {{"fr", "en", "de"}, "it", "en"},
        {{"fr", "de"}, "it", "fr"},
        {{"en", "pt", "pt-br"}, "pt-br", "pt-br"},
        {{"en", "pt-pt", "pt"}, "pt-br", "pt"},
        {{"en", "es-es"}, "es-419", "es-es"},
        {{"fr", "en"}, "en-gb", "en"},
    };
    for (const Case& one : cases) {
        RichInboxPost made;
        for (const std::string& code : one.written) made.translations.emplace_back().languageCode = code;
        EXPECT_EQ(made.GetTranslation(one.wanted).languageCode, one.found) << one.wanted;
    }
}

}  // namespace
