// The player's inbox: fetches the company's posts for all who show them, counts the unread ones, and answers when a
// button on one is pressed. The adverts for other games come the same way.
#pragma once

#include <ctime>
#include <memory>
#include <string>
#include <string_view>

#include "service/backend/Event.h"
#include "service/messaging/Interstitials.h"
#include "service/messaging/LiveopsMessaging.h"
#include "service/messaging/RichInboxPost.h"

enum class InboxInteractionType { message_read, button_click };

class QuivexManager : public Component {
public:
    static QuivexManager* Instance() { return theOne.get(); }

    // posts
    void FetchInboxMessages();  // one of the next two follows, never at once
    Event<const Posts&> OnResultsArrive;
    Event<const std::string&> OnFetchFailed;       // the reason; what came before still holds
    const Posts& posts() const { return latest; }  // one that comes again is the same object as before

    int UnreadCount() const { return messaging->UnreadMessagesCount(); }
    Event<int> OnUnreadCountChanged;
    void MarkRead(RichInboxPost& post) { messaging->MarkMessageAsRead(post); }

    // whom they are for, and when
    static std::time_t GetReliableUtcTimeSeconds();  // since 1970
    static std::string GetLanguageCode();
    static std::string inboxLanguage(std::string_view deviceLanguage);  // "es_AR" reads the posts for "es-419"
    static const PostTranslation& translationOf(const RichInboxPost& post) {
        return post.GetTranslation(GetLanguageCode());
    }

    static void EmitAnalytics(InboxInteractionType type, const RichInboxPost& post, const std::string& buttonUrl);

    // pages over the game
    bool TryShowInterstitial(const std::string& id);  // for hosts: an advert, if one is due at this placement
    Interstitials& interstitials() { return *pages; }

    void onCreate() override;
    void onStart() override;
    void fields(Fields& f) override;

private:
    std::optional<RichInboxIndex> readIndex() const;
    RichInboxFetchOptions fetchOptions() const;
    void remoteConfigFetched();
    void fetch(std::optional<RichInboxIndex> index);
    static void ButtonClickURLOpen(const RichInboxPost& post, const std::string& url);

    inline static Ref<QuivexManager> theOne;

    std::string remoteConfigIndexKey = "qvxp_index";
    float fetchDataTimeout = 30.0f;  // seconds
    std::unique_ptr<LiveopsMessaging> messaging;
    std::unique_ptr<Interstitials> pages;
    bool isFetching = false;
    Posts latest;
};
