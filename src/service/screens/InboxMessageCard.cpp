/*
 * Builds a row that is filled anew for each post it is handed. build makes the parts once and has
 * to come before SetPost, which uses them all. SetPost clears what the last post left, then starts
 * two independent jobs: showTexts lays out the words in the background and places them, and a
 * download brings the picture. Either may still be under way when the next post comes, so the
 * first is stopped and the second checks whose picture it brings.
 */
#include "service/screens/InboxMessageCard.h"

#include <fmt/format.h>
#include <fmt/ranges.h>
#include <utility>

#include "engine/routines/Task.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UIO_SlicedPanel.h"
#include "framework/tools/Palette.h"
#include "framework/widgets/UIO_RichText.h"
#include "framework/widgets/UIO_WebPicture.h"
#include "service/core/QuivexManager.h"
#include "service/messaging/ImageDownloader.h"

namespace {

constexpr float edge = 12.0f;  // around what is on a card, and between its parts
constexpr Vec2 pictureSize{150.0f, InboxMessageCard::height - 2.0f * edge};
constexpr float labelSize = 16.0f, subjectSize = 24.0f;

}  // namespace

void InboxMessageCard::build(float width) {
    ownWidth = width;
    const auto add = [this](RVBaseObject& part, Vec3 place) {
        part.object().setParent(&object());
        part.object().setLocalPosition(place);
    };
    frame = uiScreen()->createCustomObject<UIO_SlicedPanel>("card");
    frame->initObject("gFrameFilled", "", width, height, Palette::gcol_btnBlue);
    add(*frame, {});
    thumbnail = uiScreen()->createCustomObject<UIO_WebPicture>("thumbnail");
    thumbnail->build(pictureSize, PictureFit::Filling);
    // Places are centres, measured from the card's middle. For a width of 600 this gives (150 -
    // 600) / 2 + 12 = -213, so the picture's left side is at -288, 12 inside the card's at -300.
    add(*thumbnail, {(pictureSize.x - width) * 0.5f + edge, 0.0f, -2.0f});
    thumbnail->onFailed = [this] { letters->setVisible(true); };
    letters = uiScreen()->createSpriteNamed("gServiceInbox");
    add(*letters, {thumbnail->lx(), 0.0f, -3.0f});
    labels = uiScreen()->createCustomObject<UIO_RichText>("labels");
    add(*labels, {0.0f, 0.0f, -2.0f});
    subject = uiScreen()->createCustomObject<UIO_RichText>("subject");
    add(*subject, {0.0f, 0.0f, -2.0f});
    unreadIcon = uiScreen()->createSpriteNamed("gNotificationCircle");
    constexpr float unreadSize = 0.6f;  // of a badge
    unreadIcon->object().setLocalScale(unreadSize);
    add(*unreadIcon, {width * 0.5f - unreadIcon->w2() - edge, 0.0f, -3.0f});
}

void InboxMessageCard::SetPost(const std::shared_ptr<RichInboxPost>& post) {
    shown = post;
    labels->show(nullptr);
    subject->show(nullptr);
    showingTexts.stop();
    showingTexts = startRoutine(*this, showTexts());

    thumbnail->showFile({});
    letters->setVisible(post->thumbnailUrl.empty());
    if (!post->thumbnailUrl.empty())
        ImageDownloader::Instance().Download(post->thumbnailUrl, *thumbnail, [this, post](const auto& file) {
            // A download begun for an earlier post may end here, and its picture must not land on
            // the post that has the card now.
            if (shown != post) return;
            thumbnail->showFile(file);
            letters->setVisible(!file);
        });
    unreadIcon->setVisible(!post->isRead);
}

// They are laid out in the background: a finger that throws the list about would feel a millisecond for each.
Routine InboxMessageCard::showTexts() {
    const float left = pictureSize.x + 2.0f * edge - ownWidth * 0.5f;
    const float right = unreadIcon->lBorderLeft() - edge;
    const RichTextLook look{
        .font = std::string(Palette::font_body), .width = right - left, .align = TextAlign::Left, .mostLines = 1};
    // The work takes copies of the words and the look, so it doesn't touch the card while that
    // goes on changing.
    const auto layOut = [look, categories = shown->categories, text = QuivexManager::translationOf(*shown).subject] {
        RichTextLook small = look, large = look;
        small.size = labelSize;
        small.color = Palette::gcol_uiTeal;
        large.size = subjectSize;
        large.mostLines = 2;
        return std::pair(TextLayout::of(fmt::format("{}", fmt::join(categories, ", ")), small),
                         TextLayout::of(text, large));
    };
    const auto texts = workInBackground(layOut);
    co_await texts;
    if (!texts.hasSucceeded()) co_return;
    labels->show(texts.value().first);
    subject->show(texts.value().second);

    // The two lie in the middle together, whatever their heights.
    const float labelsHeight = shown->categories.empty() ? 0.0f : labels->h();
    // With labels 20 high and a subject of 60, top is 40: the labels' centre goes to 30 and the
    // subject's to -10, which together fill 40 to -40.
    const float top = (labelsHeight + subject->h()) * 0.5f;
    labels->object().setLocalPosition({left + labels->w2(), top - labels->h2(), -2.0f});
    subject->object().setLocalPosition({left + subject->w2(), top - labelsHeight - subject->h2(), -2.0f});
}
