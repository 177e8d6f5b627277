// Every event of the service. A record is an event, its name is the record's, and its fields are the parameters:
//
//     EmitEvent(ServiceEvents::force_update{.from_version = Device::version(), .reason = "update need"});
//
// What nobody fills in is sent empty, 0 or false.
#pragma once

#include <string>

#include "engine/resources/Json.h"

namespace ServiceEvents {

// what the player sees

struct screen_view {
    int count_stack_popup = -1, count_stack_screen = -1;
    std::string direction, last_screen_class, last_screen_name, screen_class, screen_name;
    Json::Map parameters() const {
        return {{"count_stack_popup", count_stack_popup},
                {"count_stack_screen", count_stack_screen},
                {"direction", direction},
                {"last_screen_class", last_screen_class},
                {"last_screen_name", last_screen_name},
                {"screen_class", screen_class},
                {"screen_name", screen_name}};
    }
};

struct popup_view {
    std::string context;
    bool is_input = false, is_notice = false, is_error = false;
    std::string last_error;
    Json::Map parameters() const {
        return {{"context", context},
                {"is_input", is_input},
                {"is_notice", is_notice},
                {"is_error", is_error},
                {"last_error", last_error}};
    }
};

struct element_interaction {
    std::string action_data, action_type, element_id, element_type, screen_name;
    Json::Map parameters() const {
        return {{"action_data", action_data},
                {"action_type", action_type},
                {"element_id", element_id},
                {"element_type", element_type},
                {"screen_name", screen_name}};
    }
};

struct screen_enter {
    std::string screen, source_screen;
    Json::Map parameters() const { return {{"screen", screen}, {"source_screen", source_screen}}; }
};

struct landing_screen_ready {
    std::string error_message;
    bool has_error = false;
    std::string reason, variation_name;
    Json::Map parameters() const {
        return {{"error_message", error_message},
                {"has_error", has_error},
                {"reason", reason},
                {"variation_name", variation_name}};
    }
};

struct landing_screen_download_file {
    std::string file;
    int time_ms = 0;
    Json::Map parameters() const { return {{"file", file}, {"time_ms", time_ms}}; }
};

struct landing_custom {
    std::string custom_param;
    Json::Map parameters() const { return {{"custom_param", custom_param}}; }
};

struct verification_screen_shown {
    bool has_been_previously_logged = false, is_from_loading = false;
    std::string verification_login_or_signup;
    Json::Map parameters() const {
        return {{"has_been_previously_logged", has_been_previously_logged},
                {"is_from_loading", is_from_loading},
                {"verification_login_or_signup", verification_login_or_signup}};
    }
};

struct faq_popup {
    std::string src;
    Json::Map parameters() const { return {{"src", src}}; }
};

struct popup_feedback_lr_shown {
    Json::Map parameters() const { return {}; }
};

struct popup_feedback_lr_closed {
    std::string closing_reason, like_state;
    Json::Map parameters() const { return {{"closing_reason", closing_reason}, {"like_state", like_state}}; }
};

struct force_update {
    std::string from_version, reason, to_version;
    Json::Map parameters() const {
        return {{"from_version", from_version}, {"reason", reason}, {"to_version", to_version}};
    }
};

struct user_quiz_ended {
    std::string disLikedGames, likedGames, result;
    Json::Map parameters() const {
        return {{"disLikedGames", disLikedGames}, {"likedGames", likedGames}, {"result", result}};
    }
};

// signing in and out

struct loading_completed {
    std::string context;
    bool is_signed_in = false;
    std::string loading_output;
    float loading_time = 0.0f;
    bool pending_email = false;
    Json::Map parameters() const {
        return {{"context", context},
                {"is_signed_in", is_signed_in},
                {"loading_output", loading_output},
                {"loading_time", loading_time},
                {"pending_email", pending_email}};
    }
};

struct loading_interrupted {
    std::string context;
    int counter = 0;
    bool is_signed_in = false;
    std::string last_error;
    float loading_time = 0.0f;
    Json::Map parameters() const {
        return {{"context", context},
                {"counter", counter},
                {"is_signed_in", is_signed_in},
                {"last_error", last_error},
                {"loading_time", loading_time}};
    }
};

struct custom_token {
    bool errored = false, request_auth = false, request_function = false;
    Json::Map parameters() const {
        return {{"errored", errored}, {"request_auth", request_auth}, {"request_function", request_function}};
    }
};

struct login_attempt {
    int auth_error_code = 0;
    std::string auth_error_message;
    bool has_been_previously_logged = false, is_success = false;
    int number_of_login_attempts = 0;
    Json::Map parameters() const {
        return {{"auth_error_code", auth_error_code},
                {"auth_error_message", auth_error_message},
                {"has_been_previously_logged", has_been_previously_logged},
                {"is_success", is_success},
                {"number_of_login_attempts", number_of_login_attempts}};
    }
};

struct signup_attempt {
    bool allow_spam = false;
    int auth_error_code = 0;
    std::string auth_error_message;
    bool has_been_previously_logged = false, is_success = false;
    int number_of_privacy_clicks = 0, number_of_signup_attempts = 0, number_of_terms_clicks = 0;
    Json::Map parameters() const {
        return {{"allow_spam", allow_spam},
                {"auth_error_code", auth_error_code},
                {"auth_error_message", auth_error_message},
                {"has_been_previously_logged", has_been_previously_logged},
                {"is_success", is_success},
                {"number_of_privacy_clicks", number_of_privacy_clicks},
                {"number_of_signup_attempts", number_of_signup_attempts},
                {"number_of_terms_clicks", number_of_terms_clicks}};
    }
};

struct verification_attempt {
    int auth_error_code = 0;
    std::string auth_error_message;
    bool has_been_previously_logged = false, is_from_loading = false;
    std::string is_login_or_signup;
    bool is_success = false;
    std::string verification_mode;
    Json::Map parameters() const {
        return {{"auth_error_code", auth_error_code},
                {"auth_error_message", auth_error_message},
                {"has_been_previously_logged", has_been_previously_logged},
                {"is_from_loading", is_from_loading},
                {"is_login_or_signup", is_login_or_signup},
                {"is_success", is_success},
                {"verification_mode", verification_mode}};
    }
};

struct total_login_funnel {
    bool has_been_previously_logged = false, is_automatic_login = false, is_login_success = false;
    int login_attempts = 0, number_of_confirmations_attempts = 0, number_of_privacy_clicks = 0,
        number_of_signup_success = 0, number_of_terms_clicks = 0, signup_attempts = 0;
    Json::Map parameters() const {
        return {{"has_been_previously_logged", has_been_previously_logged},
                {"is_automatic_login", is_automatic_login},
                {"is_login_success", is_login_success},
                {"login_attempts", login_attempts},
                {"number_of_confirmations_attempts", number_of_confirmations_attempts},
                {"number_of_privacy_clicks", number_of_privacy_clicks},
                {"number_of_signup_success", number_of_signup_success},
                {"number_of_terms_clicks", number_of_terms_clicks},
                {"signup_attempts", signup_attempts}};
    }
};

struct privacy_clicked {
    int number_of_privacy_clicks = 0;
    Json::Map parameters() const { return {{"number_of_privacy_clicks", number_of_privacy_clicks}}; }
};

struct terms_clicked {
    int number_of_terms_clicks = 0;
    Json::Map parameters() const { return {{"number_of_terms_clicks", number_of_terms_clicks}}; }
};

struct user_logout {
    bool inside_game = false, is_automatic = false;
    std::string logout_cause;
    Json::Map parameters() const {
        return {{"inside_game", inside_game}, {"is_automatic", is_automatic}, {"logout_cause", logout_cause}};
    }
};

struct deleting_user_popup {
    bool is_canceled_by_user = false, is_succesful = false;
    Json::Map parameters() const {
        return {{"is_canceled_by_user", is_canceled_by_user}, {"is_succesful", is_succesful}};
    }
};

// links, messages and other games

struct dynamic_link_reopen {
    std::string dynamic_link_id, game_id, utm_campaign, utm_content, utm_medium, utm_source, utm_term;
    Json::Map parameters() const {
        return {{"dynamic_link_id", dynamic_link_id},
                {"game_id", game_id},
                {"utm_campaign", utm_campaign},
                {"utm_content", utm_content},
                {"utm_medium", utm_medium},
                {"utm_source", utm_source},
                {"utm_term", utm_term}};
    }
};

struct on_placement {
    std::string content, placement, placement_type;
    float played_time = 0.0f;  // seconds, in all
    std::string user_journey;
    Json::Map parameters() const {
        return {{"content", content},
                {"placement", placement},
                {"placement_type", placement_type},
                {"played_time", played_time},
                {"user_journey", user_journey}};
    }
};

struct qvx_inbox_interaction {
    std::string button_url, campaign_id, game_promoted, group_id, interaction_type;
    bool is_first_time_read = false;
    std::string post_id, post_title;
    Json::Map parameters() const {
        return {{"button_url", button_url},
                {"campaign_id", campaign_id},
                {"game_promoted", game_promoted},
                {"group_id", group_id},
                {"interaction_type", interaction_type},
                {"is_first_time_read", is_first_time_read},
                {"post_id", post_id},
                {"post_title", post_title}};
    }
};

struct rib_popup_shown {
    std::string btnUrl, placement, post_id, title;
    Json::Map parameters() const {
        return {{"btnUrl", btnUrl}, {"placement", placement}, {"post_id", post_id}, {"title", title}};
    }
};

// An advert for another game.
struct cross_promo {
    std::string campaign_id, game_promoted;
    bool is_auto_displayed = false;
    int lifetime_counter = 0, link_click_counter = 0;
    std::string placement;
    int scope_vendor_id = 0, session_counter = 0;
    std::string sub_placement;
    Json::Map parameters() const {
        return {{"campaign_id", campaign_id},
                {"game_promoted", game_promoted},
                {"is_auto_displayed", is_auto_displayed},
                {"lifetime_counter", lifetime_counter},
                {"link_click_counter", link_click_counter},
                {"placement", placement},
                {"scope_vendor_id", scope_vendor_id},
                {"session_counter", session_counter},
                {"sub_placement", sub_placement}};
    }
};
struct cross_promo_present : cross_promo {};
struct cross_promo_click : cross_promo {};
struct cross_promo_error : cross_promo {
    std::string error_message;
    Json::Map parameters() const {
        Json::Map all = cross_promo::parameters();
        all.emplace_back("error_message", error_message);
        return all;
    }
};

struct fcm_message_received {
    std::string country, deep_link, id;
    bool opened = false;
    Json::Map parameters() const {
        return {{"country", country}, {"deep_link", deep_link}, {"id", id}, {"opened", opened}};
    }
};

struct fcm_token_received {
    std::string changed, refresh;
    bool uploaded = false, valid = false;
    Json::Map parameters() const {
        return {{"changed", changed}, {"refresh", refresh}, {"uploaded", uploaded}, {"valid", valid}};
    }
};

struct notification_permissions {
    int attempt = 0, status = 0;
    Json::Map parameters() const { return {{"attempt", attempt}, {"status", status}}; }
};

// friends

struct answer_friend_request {
    std::string avatar_id, error;
    int friend_count = 0, installed_games_count = 0;
    std::string result, username;
    Json::Map parameters() const {
        return {{"avatar_id", avatar_id},
                {"error", error},
                {"friend_count", friend_count},
                {"installed_games_count", installed_games_count},
                {"result", result},
                {"username", username}};
    }
};

struct delete_friend {
    std::string avatar_id, error;
    int friend_count = 0, installed_games_count = 0;
    std::string username;
    Json::Map parameters() const {
        return {{"avatar_id", avatar_id},
                {"error", error},
                {"friend_count", friend_count},
                {"installed_games_count", installed_games_count},
                {"username", username}};
    }
};

struct send_friend_request {
    std::string avatar_id, error;
    int friend_count = 0, installed_games_count = 0;
    std::string username;
    Json::Map parameters() const {
        return {{"avatar_id", avatar_id},
                {"error", error},
                {"friend_count", friend_count},
                {"installed_games_count", installed_games_count},
                {"username", username}};
    }
};

struct friend_link_shared {
    std::string avatar_id;
    int friend_count = 0, installed_games_count = 0;
    std::string share_method, username;
    Json::Map parameters() const {
        return {{"avatar_id", avatar_id},
                {"friend_count", friend_count},
                {"installed_games_count", installed_games_count},
                {"share_method", share_method},
                {"username", username}};
    }
};

struct open_friends_screen {
    std::string avatar_id;
    int friend_count = 0, installed_games_count = 0;
    std::string username;
    Json::Map parameters() const {
        return {{"avatar_id", avatar_id},
                {"friend_count", friend_count},
                {"installed_games_count", installed_games_count},
                {"username", username}};
    }
};

struct open_friend_profile {
    std::string avatar_id;
    int friend_count = 0, friend_installed_games_count = 0, installed_games_count = 0;
    std::string username;
    Json::Map parameters() const {
        return {{"avatar_id", avatar_id},
                {"friend_count", friend_count},
                {"friend_installed_games_count", friend_installed_games_count},
                {"installed_games_count", installed_games_count},
                {"username", username}};
    }
};

// trials

struct new_event {
    std::string blabla;
    Json::Map parameters() const { return {{"blabla", blabla}}; }
};

}  // namespace ServiceEvents
