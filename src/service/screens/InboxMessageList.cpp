/*
 * Scrolls through posts with a fixed ring of cards. build makes just enough cards to fill the
 * height, setPosts sets how far the list can scroll, and arrange, run on each step, moves the
 * cards to the rows in sight and hands them their posts.
 */
#include "service/screens/InboxMessageList.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "framework/screens/RVUIScreenBase.h"
#include "framework/widgets/MaskLayer.h"
#include "service/screens/InboxMessageCard.h"

namespace {

constexpr float rowHeight = InboxMessageCard::height + 10.0f;  // with the gap to the next

}  // namespace

void InboxMessageList::build(float width, float height,
                             std::function<void(const std::shared_ptr<RichInboxPost>&)> onOpen) {
    setW(width);
    setH(height);
    auto* ground = uiScreen()->createCustomObject<RVBaseObject>("listGround");
    ground->object().setParent(&object());
    ground->object().setLocalPosition({0.0f, 0.0f, 20.0f});  // a finger between the cards scrolls, too
    ground->setW(width);
    ground->setH(height);
    scroll.addGround(*ground);

    // One more than fits, for rows cut at both edges: a height of 600 gives ceil(4.69) + 1 = 6.
    const int mostInSight = static_cast<int>(std::ceil(height / rowHeight)) + 1;
    for (int number = 0; number < mostInSight; ++number) {
        auto* card = uiScreen()->createCustomObject<InboxMessageCard>("messageCard");
        card->object().setParent(&object());
        card->LPZ();
        card->build(width);
        // The post is asked for at the press, since the card will have changed posts by then.
        scroll.addButton(*card, [card = Ref(card), onOpen] { onOpen(card->post()); }, {.growth = 1.01f});
        card->object().setActive(false);
        cards.emplace_back(card);
    }
    hideAboveAndBelow(*this);
    moveToMaskLayer(*this);
}

void InboxMessageList::setPosts(Posts newPosts) {
    posts = std::move(newPosts);
    scroll.setLength(static_cast<float>(posts.size()) * rowHeight - (rowHeight - InboxMessageCard::height) - h());
    scroll.jumpTo(scroll.offset());
    arrange();
}

void InboxMessageList::onStep() {
    scroll.step(*this);
    arrange();
}

void InboxMessageList::arrange() {
    // A negative offset counts as 0, because it can't be cast to size_t.
    const auto first = static_cast<size_t>(std::max(scroll.offset() / rowHeight, 0.0f));
    for (size_t number = first; number < first + cards.size(); ++number) {
        // With 6 cards, going from first row 2 to 3 changes only card 2, from post 2 to post 8;
        // the others keep their posts and their finished texts.
        InboxMessageCard& card = *cards[number % cards.size()];
        card.object().setActive(number < posts.size());
        if (number >= posts.size()) continue;
        card.setLy(h2() - card.h2() + scroll.offset() - static_cast<float>(number) * rowHeight);
        if (card.post() != posts[number]) card.SetPost(posts[number]);
    }
}
