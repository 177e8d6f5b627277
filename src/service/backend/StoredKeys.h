// What the service keeps on this device, among the player's preferences. The developers' "New device" forgets all of
// it, so a new key is one line here and nothing else.
#pragma once

#include <array>
#include <bit>
#include <string_view>

struct StoredKeys {  // texts only, for allStoredKeys
    // the account
    std::string_view account = "account";  // whoever is signed in
    std::string_view credentials = "credentials";
    std::string_view hasSignedOut = "has_signed_out";
    std::string_view previouslyLogged = "previouslyLogged";
    std::string_view forceRegistration = "forceRegistration";  // nobody plays here without an account
    std::string_view totalGatesShown = "totalGatesShown";

    // on the way to one
    std::string_view typedAddress = "subscription_email";  // the last one, so that it need not be typed again
    std::string_view emailLink = "email_link";             // the address that waits for its link
    std::string_view verificationSource = "verification_source";
    std::string_view allowSpam = "allow_spam";

    // the device, and how the player came here
    std::string_view vendorId = "vendor_id";
    std::string_view country = "country";
    std::string_view installVersion = "install_version";
    std::string_view utmCampaign = "utm_campaign";
    std::string_view referralStatus = "referral_status";

    // how much he has played
    std::string_view lastPlayedDay = "lastPlayedDay";
    std::string_view rollingPlayedDay = "rollingPlayedDay";
    std::string_view playedGames = "played_games";
    std::string_view playedTime = "played_time";  // in seconds

    // what he has seen and said
    std::string_view journeysSeen = "userJourneys_seen";  // ids, each behind a comma
    std::string_view experimentVariant = "experiment_variant";
    std::string_view readMessages = "qvxplus_read_messages";  // ids between commas
    std::string_view feedbackSent = "feedbackSent";

    // adverts; each has a record of its own beside these
    std::string_view listPlacements = "listPlacements";  // the records' keys, between commas
    std::string_view advertLastShown = "interstitialTimeStampLastShown";
    std::string_view advertsSinceShown = "timesTriggeredCooldown";
    std::string_view advertsToday = "timesTriggeredDaily";

    // notifications
    std::string_view fcmTokenCurrent = "fcm_token_current";
    std::string_view fcmTokenPrevious = "fcm_token_previous";
    std::string_view fcmTokenUploaded = "fcm_token_uploaded_value";
    std::string_view fcmTokenUploadedFor = "fcm_token_uploaded_uuid";
    std::string_view fcmTokenUploadDate = "fcm_token_uploaded_date";
    std::string_view fcmPrefix = "fcm_prefix";
    std::string_view permissionsAttempt = "notification_permissions_attempt";
    std::string_view permissionsStatus = "notification_permissions_status";

    // friends
    std::string_view socialSession = "nakama.session";
};

inline constexpr StoredKeys storedKeys;

inline auto allStoredKeys() {
    return std::bit_cast<std::array<std::string_view, sizeof(StoredKeys) / sizeof(std::string_view)>>(storedKeys);
}
