// Every event of the service. A record is an event, its name is the record's, and its fields are the parameters:
//
//     EmitEvent(ServiceEvents::force_update{.from_version = Device::version(), .reason = "update need"});
//
// What nobody fills in is sent empty, 0 or false.
#pragma once

#include <string>

namespace ServiceEvents {

// what the player sees

struct screen_view {
    // Unlike other numbers here these start at -1, so a count nobody filled in differs from an
    // empty stack, which is 0.
    int count_stack_popup = -1, count_stack_screen = -1;
    std::string direction, last_screen_class, last_screen_name, screen_class, screen_name;
    // Hands each parameter's name and value to f, which decides what becomes of them. A new member
    // needs a line here as well, or it is never sent. The quoted text is the name that f gets;
    // renaming the member alone does not change it. Not const, so it cannot be called on a const
    // record.
    void fields(auto& f) {
        f("count_stack_popup", count_stack_popup);
        f("count_stack_screen", count_stack_screen);
        f("direction", direction);
        f("last_screen_class", last_screen_class);
        f("last_screen_name", last_screen_name);
        f("screen_class", screen_class);
        f("screen_name", screen_name);
    }
};

// The three flags are independent: nothing here keeps a popup from being several kinds at once, or
// none.
struct popup_view {
    std::string context;
    bool is_input = false, is_notice = false, is_error = false;
    std::string last_error;
    void fields(auto& f) {
        f("context", context);
        f("is_input", is_input);
        f("is_notice", is_notice);
        f("is_error", is_error);
        f("last_error", last_error);
    }
};

// Texts only. One that stays empty is still handed to f, so the event has the same five parameters
// each time.
struct element_interaction {
    std::string action_data, action_type, element_id, element_type, screen_name;
    void fields(auto& f) {
        f("action_data", action_data);
        f("action_type", action_type);
        f("element_id", element_id);
        f("element_type", element_type);
        f("screen_name", screen_name);
    }
};

struct verification_screen_shown {
    bool has_been_previously_logged = false, is_from_loading = false;
    // A text. verification_attempt has a similar one under another name, is_login_or_signup, so
    // whoever compares the two events needs both names.
    std::string verification_login_or_signup;
    void fields(auto& f) {
        f("has_been_previously_logged", has_been_previously_logged);
        f("is_from_loading", is_from_loading);
        f("verification_login_or_signup", verification_login_or_signup);
    }
};

struct faq_popup {
    std::string src;
    void fields(auto& f) { f("src", src); }
};

// Has no parameters, but still needs fields(), so that code written for any record can call it.
// The event's name says it all.
struct popup_feedback_lr_shown {
    void fields(auto&) {}
};

struct popup_feedback_lr_closed {
    std::string closing_reason, like_state;
    // The comma only joins the calls into one statement; they run from left to right, as separate
    // ones would.
    void fields(auto& f) { f("closing_reason", closing_reason), f("like_state", like_state); }
};

struct force_update {
    // Designated initializers have to follow the order of declaration: .from_version, .reason,
    // .to_version. Another order does not compile, so moving a member can break the places that
    // fill the record.
    std::string from_version, reason, to_version;
    void fields(auto& f) { f("from_version", from_version), f("reason", reason), f("to_version", to_version); }
};

struct user_quiz_ended {
    // These names mix upper and lower case, and go to f exactly so.
    std::string disLikedGames, likedGames, result;
    void fields(auto& f) { f("disLikedGames", disLikedGames), f("likedGames", likedGames), f("result", result); }
};

// signing in and out

struct loading_completed {
    // Texts, flags and numbers take turns because the members stand in the order of their names.
    // Whoever fills the record has to keep to it.
    std::string context;
    bool is_signed_in = false;
    std::string loading_output;
    float loading_time = 0.0f;
    bool pending_email = false;
    void fields(auto& f) {
        f("context", context);
        f("is_signed_in", is_signed_in);
        f("loading_output", loading_output);
        f("loading_time", loading_time);
        f("pending_email", pending_email);
    }
};

// Shares context, is_signed_in and loading_time with loading_completed, but the two are separate
// records: a parameter added to one does not appear in the other.
struct loading_interrupted {
    std::string context;
    int counter = 0;
    bool is_signed_in = false;
    std::string last_error;
    float loading_time = 0.0f;
    void fields(auto& f) {
        f("context", context);
        f("counter", counter);
        f("is_signed_in", is_signed_in);
        f("last_error", last_error);
        f("loading_time", loading_time);
    }
};

// False is also what goes out for a flag nobody set, so the receiver cannot tell "no" from "not
// filled in".
struct custom_token {
    bool errored = false, request_auth = false, request_function = false;
    void fields(auto& f) {
        f("errored", errored);
        f("request_auth", request_auth);
        f("request_function", request_function);
    }
};

struct login_attempt {
    // is_success is not derived from this code. A success that leaves both error fields alone
    // sends 0 and an empty message, and so does a failure whose sender forgets them.
    int auth_error_code = 0;
    std::string auth_error_message;
    bool has_been_previously_logged = false, is_success = false;
    int number_of_login_attempts = 0;
    void fields(auto& f) {
        f("auth_error_code", auth_error_code);
        f("auth_error_message", auth_error_message);
        f("has_been_previously_logged", has_been_previously_logged);
        f("is_success", is_success);
        f("number_of_login_attempts", number_of_login_attempts);
    }
};

struct signup_attempt {
    bool allow_spam = false;
    int auth_error_code = 0;
    std::string auth_error_message;
    bool has_been_previously_logged = false, is_success = false;
    // The record counts nothing itself: whoever sends it keeps the totals and copies them in.
    int number_of_privacy_clicks = 0, number_of_signup_attempts = 0, number_of_terms_clicks = 0;
    void fields(auto& f) {
        f("allow_spam", allow_spam);
        f("auth_error_code", auth_error_code);
        f("auth_error_message", auth_error_message);
        f("has_been_previously_logged", has_been_previously_logged);
        f("is_success", is_success);
        f("number_of_privacy_clicks", number_of_privacy_clicks);
        f("number_of_signup_attempts", number_of_signup_attempts);
        f("number_of_terms_clicks", number_of_terms_clicks);
    }
};

struct verification_attempt {
    int auth_error_code = 0;
    std::string auth_error_message;
    bool has_been_previously_logged = false, is_from_loading = false;
    // A text despite its first word. Only the neighbours declared as bool are flags.
    std::string is_login_or_signup;
    bool is_success = false;
    std::string verification_mode;
    void fields(auto& f) {
        f("auth_error_code", auth_error_code);
        f("auth_error_message", auth_error_message);
        f("has_been_previously_logged", has_been_previously_logged);
        f("is_from_loading", is_from_loading);
        f("is_login_or_signup", is_login_or_signup);
        f("is_success", is_success);
        f("verification_mode", verification_mode);
    }
};

// Names its totals login_attempts and signup_attempts, where the records for single attempts say
// number_of_login_attempts and number_of_signup_attempts. The clicks have the same names in both
// places.
struct total_login_funnel {
    bool has_been_previously_logged = false, is_automatic_login = false, is_login_success = false;
    int login_attempts = 0, number_of_confirmations_attempts = 0, number_of_privacy_clicks = 0,
        number_of_signup_success = 0, number_of_terms_clicks = 0, signup_attempts = 0;
    void fields(auto& f) {
        f("has_been_previously_logged", has_been_previously_logged);
        f("is_automatic_login", is_automatic_login);
        f("is_login_success", is_login_success);
        f("login_attempts", login_attempts);
        f("number_of_confirmations_attempts", number_of_confirmations_attempts);
        f("number_of_privacy_clicks", number_of_privacy_clicks);
        f("number_of_signup_success", number_of_signup_success);
        f("number_of_terms_clicks", number_of_terms_clicks);
        f("signup_attempts", signup_attempts);
    }
};

struct privacy_clicked {
    // The same parameter name as in signup_attempt and total_login_funnel; changed here alone, it
    // would no longer match theirs.
    int number_of_privacy_clicks = 0;
    void fields(auto& f) { f("number_of_privacy_clicks", number_of_privacy_clicks); }
};

struct terms_clicked {
    int number_of_terms_clicks = 0;
    void fields(auto& f) { f("number_of_terms_clicks", number_of_terms_clicks); }
};

struct user_logout {
    bool inside_game = false, is_automatic = false;
    // Free text: nothing here limits it to known causes or ties it to is_automatic.
    std::string logout_cause;
    void fields(auto& f) {
        f("inside_game", inside_game);
        f("is_automatic", is_automatic);
        f("logout_cause", logout_cause);
    }
};

struct deleting_user_popup {
    bool is_canceled_by_user = false, is_succesful = false;
    // is_succesful goes out in just this spelling. To a receiver, any other spelling is a new
    // parameter.
    void fields(auto& f) { f("is_canceled_by_user", is_canceled_by_user), f("is_succesful", is_succesful); }
};

// links, messages and other games

struct dynamic_link_reopen {
    // The utm_ names are the usual campaign parameters of web links. All seven go to f each time,
    // so one that the link lacks arrives as an empty text rather than missing.
    std::string dynamic_link_id, game_id, utm_campaign, utm_content, utm_medium, utm_source, utm_term;
    void fields(auto& f) {
        f("dynamic_link_id", dynamic_link_id);
        f("game_id", game_id);
        f("utm_campaign", utm_campaign);
        f("utm_content", utm_content);
        f("utm_medium", utm_medium);
        f("utm_source", utm_source);
        f("utm_term", utm_term);
    }
};

struct on_placement {
    std::string content, placement, placement_type;
    float played_time = 0.0f;  // seconds, in all
    std::string user_journey;
    void fields(auto& f) {
        f("content", content);
        f("placement", placement);
        f("placement_type", placement_type);
        f("played_time", played_time);
        f("user_journey", user_journey);
    }
};

struct qvx_inbox_interaction {
    // A text with "://" in it, as a full link has, shows up as "(a link)" where SilentEvents logs
    // the event.
    std::string button_url, campaign_id, game_promoted, group_id, interaction_type;
    bool is_first_time_read = false;
    std::string post_id, post_title;
    void fields(auto& f) {
        f("button_url", button_url);
        f("campaign_id", campaign_id);
        f("game_promoted", game_promoted);
        f("group_id", group_id);
        f("interaction_type", interaction_type);
        f("is_first_time_read", is_first_time_read);
        f("post_id", post_id);
        f("post_title", post_title);
    }
};

struct rib_popup_shown {
    // The link is called btnUrl here but button_url in qvx_inbox_interaction, so one query for
    // both events has to know both names.
    std::string btnUrl, placement, post_id, title;
    void fields(auto& f) { f("btnUrl", btnUrl), f("placement", placement), f("post_id", post_id), f("title", title); }
};

// An advert for another game.
struct cross_promo {
    std::string campaign_id, game_promoted;
    bool is_auto_displayed = false;
    // Two plain ints side by side: filled in by position, they could be swapped without an error.
    // Naming them avoids that.
    int lifetime_counter = 0, link_click_counter = 0;
    std::string placement;
    int scope_vendor_id = 0, session_counter = 0;
    std::string sub_placement;
    void fields(auto& f) {
        f("campaign_id", campaign_id);
        f("game_promoted", game_promoted);
        f("is_auto_displayed", is_auto_displayed);
        f("lifetime_counter", lifetime_counter);
        f("link_click_counter", link_click_counter);
        f("placement", placement);
        f("scope_vendor_id", scope_vendor_id);
        f("session_counter", session_counter);
        f("sub_placement", sub_placement);
    }
};
// Takes over the members and fields() of cross_promo, yet is a type of its own and so an event of
// its own. Designators cannot name members of a base, so the base needs its own braces:
// cross_promo_present{{.campaign_id = "a"}}.
struct cross_promo_present : cross_promo {};
struct cross_promo_click : cross_promo {};
struct cross_promo_error : cross_promo {
    std::string error_message;
    // Hides the version of the base, so it has to call that one itself. Without the call f would
    // get error_message alone instead of ten parameters.
    void fields(auto& f) {
        cross_promo::fields(f);
        f("error_message", error_message);
    }
};

struct fcm_message_received {
    std::string country, deep_link, id;
    bool opened = false;
    void fields(auto& f) { f("country", country), f("deep_link", deep_link), f("id", id), f("opened", opened); }
};

struct fcm_token_received {
    // Texts, unlike the two flags below: if nobody fills them in they go out empty, not as false.
    std::string changed, refresh;
    bool uploaded = false, valid = false;
    void fields(auto& f) { f("changed", changed), f("refresh", refresh), f("uploaded", uploaded), f("valid", valid); }
};

struct notification_permissions {
    // 0 is also what an unfilled status sends, so it cannot be told from a real status with the
    // number 0.
    int attempt = 0, status = 0;
    void fields(auto& f) { f("attempt", attempt), f("status", status); }
};

// For the screens of the maker's other games, which share these names. This game has no such screens and sends none.

struct screen_enter {
    std::string screen, source_screen;
    void fields(auto& f) { f("screen", screen), f("source_screen", source_screen); }
};

struct landing_screen_ready {
    std::string error_message;
    // Set apart from error_message: a message alone does not make this true.
    bool has_error = false;
    std::string reason, variation_name;
    void fields(auto& f) {
        f("error_message", error_message);
        f("has_error", has_error);
        f("reason", reason);
        f("variation_name", variation_name);
    }
};

struct landing_screen_download_file {
    std::string file;
    // In milliseconds, going by its name; an int then holds a little more than 24 days.
    int time_ms = 0;
    void fields(auto& f) { f("file", file), f("time_ms", time_ms); }
};

struct landing_custom {
    std::string custom_param;
    void fields(auto& f) { f("custom_param", custom_param); }
};

// Has all five parameters of changed_friendship and result besides, but does not derive from it.
// What is added there has to be added here too.
struct answer_friend_request {
    std::string avatar_id, error;
    int friend_count = 0, installed_games_count = 0;
    std::string result, username;
    void fields(auto& f) {
        f("avatar_id", avatar_id);
        f("error", error);
        f("friend_count", friend_count);
        f("installed_games_count", installed_games_count);
        f("result", result);
        f("username", username);
    }
};

// The common part of the two records below. A parameter added here goes out with both.
struct changed_friendship {
    std::string avatar_id, error;
    int friend_count = 0, installed_games_count = 0;
    std::string username;
    void fields(auto& f) {
        f("avatar_id", avatar_id);
        f("error", error);
        f("friend_count", friend_count);
        f("installed_games_count", installed_games_count);
        f("username", username);
    }
};
// Nothing of its own but the type, which gives the event its name. Filling it takes inner braces
// for the base, as with cross_promo_present.
struct delete_friend : changed_friendship {};
struct send_friend_request : changed_friendship {};

// Has no error field, unlike changed_friendship, so this event cannot tell of a failure.
struct friend_link_shared {
    std::string avatar_id;
    int friend_count = 0, installed_games_count = 0;
    std::string share_method, username;
    void fields(auto& f) {
        f("avatar_id", avatar_id);
        f("friend_count", friend_count);
        f("installed_games_count", installed_games_count);
        f("share_method", share_method);
        f("username", username);
    }
};

struct open_friends_screen {
    std::string avatar_id;
    int friend_count = 0, installed_games_count = 0;
    std::string username;
    void fields(auto& f) {
        f("avatar_id", avatar_id);
        f("friend_count", friend_count);
        f("installed_games_count", installed_games_count);
        f("username", username);
    }
};

struct open_friend_profile {
    std::string avatar_id;
    // Two of these names differ only by friend_ at the front, and all three are ints: a mix-up
    // compiles and shows only in the numbers received.
    int friend_count = 0, friend_installed_games_count = 0, installed_games_count = 0;
    std::string username;
    void fields(auto& f) {
        f("avatar_id", avatar_id);
        f("friend_count", friend_count);
        f("friend_installed_games_count", friend_installed_games_count);
        f("installed_games_count", installed_games_count);
        f("username", username);
    }
};

// Sends one free text under the name blabla.
struct new_event {
    std::string blabla;
    void fields(auto& f) { f("blabla", blabla); }
};

}  // namespace ServiceEvents
