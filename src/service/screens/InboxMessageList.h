// The list of posts: scrolled with a finger or the wheel, however long it is. Only what can be seen has a card.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "framework/widgets/ListScroll.h"
#include "service/messaging/RichInboxPost.h"

class InboxMessageCard;

class InboxMessageList : public RVBaseObject {
public:
    using Posts = std::vector<std::shared_ptr<RichInboxPost>>;

    void build(float width, float height, std::function<void(const std::shared_ptr<RichInboxPost>&)> onOpen);
    void setPosts(Posts posts);

    ListScroll scroll;

    void onStep() override;

private:
    void arrange();

    Posts posts;
    std::vector<Ref<InboxMessageCard>> cards;  // post number n has the card n modulo their count
};
