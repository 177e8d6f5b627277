// The company's letters to its players: turns the index of posts into those that this player sees, and remembers which
// of them he has read.
//
// Posts come from the cache where it can be helped, else from the net, five at a time; reading them happens in the
// background. Whoever asks meanwhile gets the same posts.
#pragma once

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "service/messaging/Conditions.h"
#include "service/messaging/PostFilter.h"

class LiveopsMessaging {
public:
    LiveopsMessaging(Component& host, Conditions conditions);  // on the host its routines run

    using Results = std::function<void(const Posts&)>;  // in the order in which they are shown
    // Ends with the results or with the options' OnTimeout, never with both and never at once.
    void FetchMessages(Results onResults, RichInboxIndex index, RichInboxFetchOptions options);

    // unread posts
    int UnreadMessagesCount() const { return unreadCount; }
    std::function<void(int count)> OnUnreadCountChanged = [](int) {};
    void SetUnreadMessageCount(RichInboxIndex index);  // a first guess, before any post is there
    void MarkMessageAsRead(RichInboxPost& post);

    static int GetQVXClientVersion() { return 1; }  // for conditions that only newer games understand

private:
    struct Caller {
        Results onResults;
        RichInboxFetchOptions options;
        bool hasAnswer = false;
    };
    struct Fetch;

    std::vector<RichInboxIndexEntry> expand(RichInboxIndex index);
    Routine fetch(std::vector<RichInboxIndexEntry> entries);
    Routine download(std::shared_ptr<Fetch> current);
    void finish(Posts posts);
    void answer(const Posts& posts);
    static Routine giveUp(std::shared_ptr<Caller> caller);
    static Routine cleanUp();

    void setUnreadCount(int count);

    Ref<Component> host;
    Conditions conditions;
    RichInboxFetchOptions asked;  // by whoever began the latest fetch
    RoutineRef fetching;
    std::deque<std::shared_ptr<Caller>> callers;
    int unreadCount = 0;
};
