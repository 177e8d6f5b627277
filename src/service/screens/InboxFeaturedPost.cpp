/*
 * Lays out one post as a card: a frame, a column with picture, label and subject, and a button at
 * the lower edge. Only the first image and the first button of the translation are used. Both lead
 * to follow(), which presses the link and then marks the post as read; a card without a button is
 * marked as soon as it is built.
 */
#include "service/screens/InboxFeaturedPost.h"

#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UIO_SlicedPanel.h"
#include "framework/widgets/UIO_Column.h"
#include "framework/widgets/UIO_RichText.h"
#include "framework/widgets/UIO_TextButton.h"
#include "framework/widgets/UIO_WebPicture.h"
#include "service/core/QuivexManager.h"
#include "service/core/corvellPlusSystem.h"
#include "service/messaging/ImageDownloader.h"

namespace {

constexpr float edge = 16.0f, buttonHeight = 76.0f;
// A card 400 high gives its picture 220.
constexpr float pictureShare = 0.55f;  // of the height

template <class Block>
const Block* firstOf(const PostTranslation& translation) {
    for (const RichInboxPostBlock& block : translation.Blocks())
        if (const Block* found = std::get_if<Block>(&block)) return found;
    return nullptr;
}

}  // namespace

// The post must not be null. The card shares ownership of it, because presses look up its
// translation long after this method has returned.
void InboxFeaturedPost::build(float width, float height, std::shared_ptr<RichInboxPost> shown) {
    setW(width);
    setH(height);
    post = std::move(shown);
    const PostTranslation& translation = QuivexManager::translationOf(*post);

    auto* frame = uiScreen()->createCustomObject<UIO_SlicedPanel>("featuredFrame");
    frame->initObject("gFrameFilled", "", width, height, Palette::gcol_btnBlue);
    frame->object().setParent(&object());
    frame->LPZ();

    content = uiScreen()->createCustomObject<UIO_Column>("featuredContent");
    content->object().setParent(&object());
    content->object().setLocalPosition({0.0f, h2() - edge, -3.0f});
    content->width = width - 2.0f * edge;
    if (const ImageBlock* image = firstOf<ImageBlock>(translation)) addPicture(*image, height * pictureShare);

    const auto addText = [&](std::string_view text, const RichTextLook& look) {
        // An empty text gets no label, so it leaves no gap in the column.
        if (text.empty()) return;
        auto* label = uiScreen()->createCustomObject<UIO_RichText>("featuredText");
        label->setText(text, look);
        content->add(*label);
    };
    const RichTextLook look{.width = content->width, .align = TextAlign::Center};
    RichTextLook small = look, large = look;
    small.size = 16.0f;
    small.color = Palette::gcol_btnOrange;
    large.size = 28.0f;
    large.mostLines = 4;
    if (post->isIn(RichInboxPost::TagAdvertisementPost))
        addText(Translation::GetTranslation("Inbox/Advertisement"), small);
    addText(translation.subject, large);
    if (const ButtonBlock* button = firstOf<ButtonBlock>(translation))
        addButton(*button);
    else
        QuivexManager::Instance()->MarkRead(*post);  // there is no more to it than to see it
}

// Adds the picture to the column first and loads it afterwards. When the download brings no file
// or fails, the picture is hidden and the column arranged again, so that the texts can close the
// gap.
void InboxFeaturedPost::addPicture(const ImageBlock& image, float height) {
    auto* picture = uiScreen()->createCustomObject<UIO_WebPicture>("featuredPicture");
    picture->build({content->width, height}, PictureFit::Filling);
    content->add(*picture);
    if (!image.clickUrl.empty()) onClick(*picture, [this, link = image.clickUrl] { follow(link); }, {.growth = 1.01f});
    const auto takeRoom = [this, picture](bool isThere) {
        picture->setVisible(isThere);
        content->arrange();
    };
    // Set before the download starts, so that an early failure is heard too.
    picture->onFailed = [takeRoom] { takeRoom(false); };
    ImageDownloader::Instance().Download(image.Url, *picture, [picture, takeRoom](const auto& file) {
        takeRoom(file != nullptr);
        picture->showFile(file);
    });
}

void InboxFeaturedPost::addButton(const ButtonBlock& button) {
    auto* made = uiScreen()->createCustomObject<UIO_TextButton>("featuredButton");
    // The link is copied into the press, which therefore does not depend on the block it came
    // from.
    made->build(button.Label, {.width = w() - 4.0f * edge, .color = Palette::gcol_btnOrange},
                [this, link = button.Url] { follow(link); });
    made->object().setParent(&object());
    // The button hangs on the card and not in the column, so its place does not change with the
    // texts: its centre is 16 + 38 = 54 above -h2().
    made->object().setLocalPosition({0.0f, edge + buttonHeight * 0.5f - h2(), -4.0f});
}

// Pressing comes before marking. The other way round, whoever hears of the press would find the
// post already read.
void InboxFeaturedPost::follow(const std::string& link) {
    QuivexManager::translationOf(*post).press(link);  // reported as a first one, if it is that
    QuivexManager::Instance()->MarkRead(*post);
}
