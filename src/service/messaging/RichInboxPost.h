// A post of the company to its players, as it is fetched and cached.
#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "service/messaging/PostBlocks.h"

struct PostTranslation {
    std::string languageCode, languageName;
    std::string subject;
    std::string body;  // HTML
    std::vector<std::string> imageUrls;
    bool handleOpenUrl = true;  // a press on a button opens its link, whoever else hears of it

    // What the body shows, piece by piece. It is read when it is first asked for; fetched posts come with the pieces of
    // the language on show, so that no screen waits for them.
    const std::vector<RichInboxPostBlock>& Blocks() const;

    std::string lastLink() const;  // that of its last button; or empty

    void press(const std::string& link) const;  // a button or a link in the text
    std::function<void(const std::string& link)> OnButtonClick;

    void fields(auto& f) {
        f("languageCode", languageCode);
        f("languageName", languageName);
        f("subject", subject);
        f("body", body);
        f("imageUrls", imageUrls);
        f("handleOpenUrl", handleOpenUrl);
    }

private:
    mutable std::optional<std::vector<RichInboxPostBlock>> blocks;
};

std::string_view plainLanguage(std::string_view languageCode);  // "pt" of "pt-br"

struct RichInboxPost {
    static constexpr std::string_view TagFeaturePost = "Feature", TagAdvertisementPost = "Advertisement";

    std::string id;
    std::string sourceUrl;  // from which it was fetched, as the cache remembers it
    std::string group;
    int version = 0;
    std::string status;  // only "live" ones are shown
    std::string title;   // for logs and statistics; players read the translations' subjects
    bool isRead = false;
    int createdOn = 0, updatedOn = 0;
    int startDatetime = 0, endDatetime = 0;  // first and last second shown, since 1970
    int sortOrder = 0;                       // higher ones first
    std::string thumbnailUrl;
    std::vector<std::string> platforms;  // "Android", "iOS"; none: all
    std::vector<std::string> categories;
    std::string gameVersion;  // ">=1.2.0" or "<1.2.0"
    std::string rating;
    bool isFilteredByCountries = false;
    std::optional<std::vector<std::string>> filteringCountries;  // that may see it; none: all
    bool isFilteredByLanguages = false;  // only players of its translations' languages may see it
    std::vector<PostTranslation> translations;

    // That of the language and region ("pt-br"); else of the language, whatever the region; else the English one, else
    // the first. A fetched post has at least one.
    const PostTranslation& GetTranslation(std::string_view languageCode) const;

    bool isIn(std::string_view category) const;
    bool isComplete() const;

    void fields(auto& f) {
        f("id", id);
        f("sourceUrl", sourceUrl);
        f("group", group);
        f("version", version);
        f("status", status);
        f("title", title);
        f("isRead", isRead);
        f("createdOn", createdOn);
        f("updatedOn", updatedOn);
        f("startDatetime", startDatetime);
        f("endDatetime", endDatetime);
        f("sortOrder", sortOrder);
        f("thumbnailUrl", thumbnailUrl);
        f("platforms", platforms);
        f("categories", categories);
        f("gameVersion", gameVersion);
        f("rating", rating);
        f("isFilteredByCountries", isFilteredByCountries);
        f("filteringCountries", filteringCountries);
        f("isFilteredByLanguages", isFilteredByLanguages);
        f("translations", translations);
    }
};
