// The inbox on the screen, as the service's rules see it.
#pragma once

#include <memory>

struct RichInboxPost;

class InboxView {
public:
    virtual ~InboxView() = default;

    // At the list of all posts, which is fetched afresh; or at this one, which opens by itself.
    virtual void open(std::shared_ptr<RichInboxPost> post) = 0;
    virtual void close() = 0;
    virtual bool isOpen() const = 0;

    inline static InboxView* instance = nullptr;  // none in tests without screens
};
