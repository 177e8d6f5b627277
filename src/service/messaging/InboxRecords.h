// What the inbox reads from outside, apart from the posts themselves: the index of posts, the adverts that may be shown
// at a placement, and the conditions of both.
#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

// What has to hold; Conditions.h tells how it is looked at.
struct Condition {
    enum class Type {
        none,
        cooldown,
        cooldown_times_triggered,
        cooldown_times_triggered_boot,
        cooldown_boot,
        cooldown_first_trigger,
        compare_greater_equal,
        compare_range,
        compare_any,
        compare_none
    };
    enum class Value { none, played_day, game, random_percentile, matches_played, custom };
    enum class CooldownType { none, local, global };  // of this placement alone, or of all

    std::optional<int> constant_int;   // the threshold, or a range's lower end
    std::optional<int> constant1_int;  // a range's upper end
    std::string constant_string;       // names between commas
    std::string custom_key;
    Type type = Type::none;
    Value value = Value::none;
    Value value2 = Value::none;  // for what older games don't know: it takes the other's place
    CooldownType cooldown_type = CooldownType::none;

    void fields(auto& f) {
        f("constant_int", constant_int);
        f("constant1_int", constant1_int);
        f("constant_string", constant_string);
        f("custom_key", custom_key);
        f("type", type);
        f("value", value);
        f("value2", value2);
        f("cooldown_type", cooldown_type);
        if (value2 != Value::none) value = std::exchange(value2, Value::none);
    }

    friend constexpr auto enumNames(Type) {
        return std::to_array<std::string_view>(
            {"none", "cooldown", "cooldown_times_triggered", "cooldown_times_triggered_boot", "cooldown_boot",
             "cooldown_first_trigger", "compare_greater_equal", "compare_range", "compare_any", "compare_none"});
    }
    friend constexpr auto enumNames(Value) {
        return std::to_array<std::string_view>(
            {"none", "played_day", "game", "random_percentile", "matches_played", "custom"});
    }
    friend constexpr auto enumNames(CooldownType) {
        return std::to_array<std::string_view>({"none", "local", "global"});
    }
};

// the index of posts

struct RichInboxIndexEntry {
    std::string group;
    int clientVersion = 0;  // for which its conditions were written
    int version = 0;
    std::string status;
    std::string filename;  // below the index's baseUrl, and in the cache
    std::string fullUri;   // where the post is; worked out, whatever the index says

    void fields(auto& f) {
        f("group", group);
        f("clientVersion", clientVersion);
        f("version", version);
        f("status", status);
        f("filename", filename);
        f("fullUri", fullUri);
    }
};

struct ConditionalValue {
    RichInboxIndexEntry post;
    std::vector<Condition> conditions;

    void fields(auto& f) { f("post", post), f("conditions", conditions); }
};

// The first value whose conditions hold is the group's post.
struct ConditionalPosts {
    std::vector<ConditionalValue> conditionalValues;

    void fields(auto& f) { f("conditionalValues", conditionalValues); }
};

struct RichInboxIndex {
    int indexVersion = 0;
    std::string baseUrl;
    std::optional<std::vector<RichInboxIndexEntry>> posts;
    std::optional<std::vector<ConditionalPosts>> posts2;

    void fields(auto& f) {
        f("indexVersion", indexVersion);
        f("baseUrl", baseUrl);
        f("posts", posts);
        f("posts2", posts2);
    }
};

// adverts for the company's other games

struct Content {
    std::string url;        // the page that is shown
    std::string click_url;  // where it leads
    std::string type;

    void fields(auto& f) { f("url", url), f("click_url", click_url), f("type", type); }
};

// Several may share an id: the first whose conditions hold is shown.
struct Placement {
    std::string id;
    std::vector<Condition> conditions;
    std::vector<Content> content;  // shown in turn

    void fields(auto& f) { f("id", id), f("conditions", conditions), f("content", content); }
};

struct QVXPlacement {
    int version = 0;
    std::vector<Placement> placements;

    void fields(auto& f) { f("version", version), f("placements", placements); }
};

// What is remembered of a placement id. Times are seconds since 1970, 0 for never.
struct PlacementInstance {
    std::vector<Placement> placements;
    int timesShownDaily = 0;
    int timeStampLastShown = 0;
    int timeStampFirstTriggered = 0;  // since the last daily reset
    int timesTriggeredDaily = 0;
    int timesTriggeredCooldown = 0;  // since it was shown

    void fields(auto& f) {
        f("placements", placements);
        f("timesShownDaily", timesShownDaily);
        f("timeStampLastShown", timeStampLastShown);
        f("timeStampFirstTriggered", timeStampFirstTriggered);
        f("timesTriggeredDaily", timesTriggeredDaily);
        f("timesTriggeredCooldown", timesTriggeredCooldown);
    }
};
