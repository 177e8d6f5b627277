// The inbox: a list of the company's posts, the featured one beside it or first in it, and each post in full.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "service/core/InboxView.h"
#include "service/messaging/PostFilter.h"
#include "service/screens/HubScreen.h"

class InboxMessageList;
class UIO_Sheet;

class InboxPopupScreen : public HubScreen, public InboxView {
public:
    static constexpr std::string_view key = "popupInbox";

    void open(std::shared_ptr<RichInboxPost> post) override;
    void close() override { hide(); }
    bool isOpen() const override { return isShown(); }

    void createScreenArrangement() override;
    void closeScreen() override;
    void whenHidden() override;
    void goBackHandler() override;

protected:
    void init(RVCoreSystem* parentSystem) override;

private:
    void refresh();  // other posts are there, or none
    void Display(std::shared_ptr<RichInboxPost> post);
    void goToList();
    void closeButtonAction();

    // what is seen: one sheet at a time
    template <class Sheet>
    Sheet& createSheet(std::string_view title, float width, float leastHeight);
    void showList();
    void showLoading();
    void showEmpty();
    void startShowingPost();
    Routine showPost();
    float addFeatured(UIO_Sheet& sheet, std::shared_ptr<RichInboxPost> post);  // returns its width

    std::shared_ptr<RichInboxPost> shownPost;  // in full; none: the list
    bool isLoading = false;

    Ref<UIO_Sheet> current;
    Ref<InboxMessageList> list;
    Posts listedPosts;        // of which the list was made
    float listOffset = 0.0f;  // how far the list was scrolled
    RoutineRef showingPost;
};
