/*
 * Shows one sheet at a time: the list, a spinner, a note that there is nothing, or a post in full.
 * shownPost decides between a post and the rest, and showList picks among the others by what the
 * manager knows and whether a fetch is under way. Opening, a tap on a card and news from the
 * manager all end in createSheet, which removes the sheet before it. The list's offset is kept
 * outside the list, so that it outlives the sheets.
 */
#include "service/screens/InboxPopupScreen.h"

#include <algorithm>
#include <utility>

#include "framework/screens/UI_Transition_Item.h"
#include "framework/widgets/UIO_RichText.h"
#include "framework/widgets/UIO_Spinner.h"
#include "service/core/QuivexManager.h"
#include "service/core/corvellPlusSystem.h"
#include "service/screens/InboxFeaturedPost.h"
#include "service/screens/InboxMessageList.h"
#include "service/screens/InboxPostSheet.h"

namespace {

constexpr float widestList = 1240.0f, widestPost = 820.0f;  // longer lines are hard to read
constexpr float marginOfScreen = 18.0f, marginOfSheet = 18.0f, titleBar = 60.0f;
constexpr float featuredShare = 0.4f;  // of the sheet's width

const Posts& knownPosts() { return QuivexManager::Instance()->posts(); }

}  // namespace

void InboxPopupScreen::init(RVCoreSystem* parentSystem) {
    HubScreen::init(parentSystem);
    InboxView::instance = this;
    QuivexManager& inbox = *QuivexManager::Instance();
    inbox.OnResultsArrive.subscribe(*this, [this](const Posts&) { refresh(); });
    inbox.OnFetchFailed.subscribe(*this, [this](const std::string& reason) {
        if (isShown()) logWarning("[QVX+] InboxPopupScreen.OnFetchFailed() Inbox messages failed: {}", reason);
        refresh();
    });
}

// ---- opening and closing

void InboxPopupScreen::open(std::shared_ptr<RichInboxPost> post) {
    listOffset = 0.0f;
    // Set before the fetch, so that an answer that came at once could still clear it through
    // refresh.
    isLoading = !post;
    if (isLoading) QuivexManager::Instance()->FetchInboxMessages();
    // While the screen is hidden Display only notes the post and marks it read;
    // createScreenArrangement then starts to show it. On a screen that is already open Display
    // starts it itself.
    if (post) Display(std::move(post));
    show();
}

void InboxPopupScreen::refresh() {
    // A failed fetch comes here too, so with no posts known the spinner gives way to the empty
    // note instead of turning on. While a post is open nothing is rebuilt: goToList reads the
    // known posts afresh.
    isLoading = false;
    const bool isNews = !list || listedPosts != knownPosts();  // else the player may be scrolling
    if (isShown() && !shownPost && isNews) showList();
}

// Otherwise the next opening without a post would begin with this one instead of the list.
void InboxPopupScreen::whenHidden() { shownPost.reset(); }

void InboxPopupScreen::goBackHandler() {
    if (shownPost)
        goToList();
    else
        theService().HideRichInbox();
}

void InboxPopupScreen::closeButtonAction() {
    ServiceAnalytics::SendInteractionAnalyticsButton("action_close");
    theService().HideRichInbox();
}

// ---- from the list to a post and back

void InboxPopupScreen::Display(std::shared_ptr<RichInboxPost> post) {
    logInfo("[QVX+] Displaying the post: title={} id={}", post->title, post->id);
    ServiceAnalytics::SendInteractionAnalyticsButton("goto_msg");
    shownPost = std::move(post);
    // The post was moved from the parameter a line before, so from here on only shownPost may be
    // used.
    QuivexManager::Instance()->MarkRead(*shownPost);
    if (isShown()) startShowingPost();
}

void InboxPopupScreen::goToList() {
    ServiceAnalytics::SendInteractionAnalyticsButton("goto_back");
    // The order matters. A post that is still being laid out would put its sheet over the list,
    // and createSheet gives the list a back button if shownPost is still set.
    showingPost.stop();
    shownPost.reset();
    showList();
}

// ---- what is seen

void InboxPopupScreen::createScreenArrangement() {
    if (shownPost)
        startShowingPost();
    else
        showList();
}

void InboxPopupScreen::closeScreen() {
    // Read while the list is still there, so that a new arrangement of the screen can scroll back
    // to it. open sets it to 0 again.
    if (list) listOffset = list->scroll.offset();
    HubScreen::closeScreen();
}

template <class Sheet>
Sheet& InboxPopupScreen::createSheet(std::string_view title, float width, float leastHeight) {
    // The offset has to be saved before the old sheet, which holds the list, is destroyed. The new
    // sheet comes back built but unfilled: the caller adds the contents and settles it.
    if (list) listOffset = list->scroll.offset();
    if (current) current->destruct();
    auto* sheet = createCustomObject<Sheet>("inbox");
    const float height = this->height() - 2.0f * marginOfScreen;
    sheet->build(title, {.width = std::min(width, this->width() - 2.0f * marginOfScreen),
                         .mostHeight = height,
                         .leastHeight = std::min(leastHeight, height),
                         .isPopup = true,
                         .onClose = [this] { closeButtonAction(); },
                         .onBack = shownPost ? std::function<void()>([this] { goToList(); }) : nullptr});
    current = sheet;
    return *sheet;
}

void InboxPopupScreen::showList() {
    if (knownPosts().empty()) return isLoading ? showLoading() : showEmpty();
    auto& sheet = createSheet<UIO_Sheet>(Translation::GetTranslation("Inbox/Title"), widestList, height());
    // Settled while still empty, because the list and the featured post take their sizes from the
    // sheet.
    sheet.settle();
    const auto isFeatured = [](const auto& post) { return post->isIn(RichInboxPost::TagFeaturePost); };
    Posts others;
    std::ranges::remove_copy_if(knownPosts(), std::back_inserter(others), isFeatured);
    float listWidth = sheet.innerWidth();
    if (const auto featured = std::ranges::find_if(knownPosts(), isFeatured); featured != knownPosts().end()) {
        if (isPortrait())
            others.insert(others.begin(), *featured);
        else
            listWidth -= addFeatured(sheet, *featured) + marginOfSheet;
    }
    list = createCustomObject<InboxMessageList>("list");
    list->object().setParent(&sheet.object());
    // Half the title bar down, since the list stands below it. In the example above the list's
    // centre is at -209 and it reaches from -500 to 82, which leaves 18 before the featured post
    // at 100.
    list->object().setLocalPosition({(listWidth - sheet.innerWidth()) * 0.5f, -titleBar * 0.5f, -5.0f});
    list->build(listWidth, sheet.h() - titleBar - 2.0f * marginOfSheet, [this](const auto& post) {
        QuivexManager::EmitAnalytics(InboxInteractionType::message_read, *post,
                                     QuivexManager::translationOf(*post).lastLink());
        Display(post);
    });
    list->setPosts(std::move(others));
    listedPosts = knownPosts();
    // After setPosts, which gives the scroll its length.
    list->scroll.jumpTo(listOffset);
}

float InboxPopupScreen::addFeatured(UIO_Sheet& sheet, std::shared_ptr<RichInboxPost> post) {
    const float width = sheet.innerWidth() * featuredShare;
    auto* shown = createCustomObject<InboxFeaturedPost>("featured");
    shown->object().setParent(&sheet.object());
    shown->object().setLocalPosition({(sheet.innerWidth() - width) * 0.5f, -titleBar * 0.5f, -5.0f});
    shown->build(width, sheet.h() - titleBar - 2.0f * marginOfSheet, std::move(post));
    return width;
}

void InboxPopupScreen::showLoading() {
    auto& sheet = createSheet<UIO_Sheet>(Translation::GetTranslation("Inbox/Title"), widestPost, 0.0f);
    auto* spinner = createCustomObject<UIO_Spinner>("spinner");
    spinner->build();
    sheet.body().add(*spinner, {.gap = 40.0f});
    sheet.settle();
}

void InboxPopupScreen::showEmpty() {
    auto& sheet = createSheet<UIO_Sheet>(Translation::GetTranslation("Inbox/Title"), widestPost, 0.0f);
    auto* text = createCustomObject<UIO_RichText>("message");
    text->setText(Translation::GetTranslation("Inbox/Empty"),
                  {.size = 28.0f, .width = sheet.innerWidth(), .align = TextAlign::Center});
    sheet.body().add(*text, {.gap = 40.0f});
    sheet.settle();
}

void InboxPopupScreen::startShowingPost() {
    // If another post is chosen during the layout, only the later one may bring up its sheet.
    showingPost.stop();
    showingPost = startRoutine(*this, showPost());
}

Routine InboxPopupScreen::showPost() {
    // An own reference keeps the post alive through the waits, whatever becomes of shownPost.
    const std::shared_ptr<RichInboxPost> post = shownPost;
    // The texts are laid out before their sheet exists, so its inner width is worked out here from
    // the same limits as in createSheet. A screen 600 wide gives 564 - 36 = 528.
    const float width = std::min(widestPost, this->width() - 2.0f * marginOfScreen) - 2.0f * marginOfSheet;
    const Task<InboxPostSheet::Texts> texts = InboxPostSheet::layOut(*post, width);
    co_await texts;
    // The old sheet is replaced only after this, so it stays in sight during the layout and also
    // if that fails.
    if (!texts.hasSucceeded()) co_return;
    constexpr float leastHeight = 340.0f;
    auto& sheet = createSheet<InboxPostSheet>(QuivexManager::translationOf(*post).subject, widestPost, leastHeight);
    co_await sheet.fill(post, texts.value());
}
