#include "service/screens/InboxPostSheet.h"

#include <algorithm>
#include <utility>

#include "framework/screens/RVUIScreenBase.h"
#include "framework/tools/Utf8.h"
#include "framework/widgets/UIO_RichText.h"
#include "framework/widgets/UIO_TextButton.h"
#include "framework/widgets/UIO_WebPicture.h"
#include "service/core/QuivexManager.h"
#include "service/core/corvellPlusSystem.h"
#include "service/messaging/ImageDownloader.h"

namespace {

constexpr float textSize = 24.0f;
constexpr float widestButton = 340.0f, gap = 16.0f;
constexpr size_t buttonsPerRow = 3;

// Whether most of it is Arabic or Hebrew. In any other text each paragraph goes by its own first letter.
bool runsToTheLeft(std::string_view text) {
    int toTheLeft = 0, all = 0;
    while (!text.empty()) {
        constexpr int firstLetter = 'A', firstHebrew = 0x590, lastArabic = 0x6ff;
        const int letter = takeCodePoint(text);
        if (letter >= firstLetter) ++all;
        if (firstHebrew <= letter && letter <= lastArabic) ++toTheLeft;
    }
    return toTheLeft * 2 > all;
}

}  // namespace

Task<InboxPostSheet::Texts> InboxPostSheet::layOut(const RichInboxPost& post, float width) {
    std::vector<std::string> texts;
    for (const RichInboxPostBlock& block : QuivexManager::translationOf(post).Blocks())
        if (const RichTextBlock* text = std::get_if<RichTextBlock>(&block))
            texts.push_back(text->MarkupText(Placements::GetCustomValue));
    return workInBackground([texts = std::move(texts), width] {
        Texts laidOut;
        for (const std::string& text : texts)
            laidOut.push_back(TextLayout::of(text, {.font = std::string(Palette::font_body),
                                                    .size = textSize,
                                                    .width = width,
                                                    .isRightToLeft = runsToTheLeft(text)}));
        return laidOut;
    });
}

void InboxPostSheet::fill(std::shared_ptr<RichInboxPost> shown, const Texts& texts) {
    post = std::move(shown);
    translation = &QuivexManager::translationOf(*post);
    std::vector<const ButtonBlock*> buttons;
    auto text = texts.begin();
    for (const RichInboxPostBlock& block : translation->Blocks())
        if (const ImageBlock* image = std::get_if<ImageBlock>(&block))
            addPicture(*image);
        else if (const ButtonBlock* button = std::get_if<ButtonBlock>(&block))
            buttons.push_back(button);
        else
            addText(*text++);
    addButtons(buttons);
    settle();
}

void InboxPostSheet::addText(std::shared_ptr<const TextLayout> text) {
    auto* shown = uiScreen()->createCustomObject<UIO_RichText>("text");
    shown->scroll = scroll();
    shown->onLink = [this](const std::string& link) { translation->press(link); };
    shown->show(std::move(text));
    body().add(*shown);
}

void InboxPostSheet::addPicture(const ImageBlock& image) {
    if (image.Url.empty()) return;
    constexpr float usualShape = 0.55f;     // height for a width, until it is there
    constexpr float shareOfScreen = 0.85f;  // so that wide screens have room for the text as well
    const float width = std::min(innerWidth(), uiScreen()->height() * shareOfScreen);
    auto* picture = uiScreen()->createCustomObject<UIO_WebPicture>("picture");
    picture->build({width, width * usualShape}, PictureFit::Width);
    picture->onShown = [this] { settle(); };
    body().add(*picture);
    if (translation->OnButtonClick && !image.clickUrl.empty())
        scroll()->addButton(*picture, [this, link = image.clickUrl] { translation->OnButtonClick(link); },
                            {.growth = 1.01f});
    ImageDownloader::Instance().Download(image.Url, *picture, [picture](const auto& file) { picture->showFile(file); });
}

void InboxPostSheet::addButtons(const std::vector<const ButtonBlock*>& buttons) {
    for (size_t first = 0; first < buttons.size(); first += buttonsPerRow) {
        const size_t end = std::min(first + buttonsPerRow, buttons.size());
        const auto count = static_cast<float>(end - first);
        const float width = std::min((innerWidth() - (count - 1.0f) * gap) / count, widestButton);
        auto* row = uiScreen()->createCustomObject<RVBaseObject>("buttons");
        float left = -0.5f * (count * width + (count - 1.0f) * gap);
        for (size_t number = first; number < end; ++number) {
            auto* button = uiScreen()->createCustomObject<UIO_TextButton>("postButton");
            button->build(buttons[number]->Label, {.width = width, .color = Palette::gcol_btnOrange},
                          [this, link = buttons[number]->Url] { translation->press(link); });
            button->object().setParent(&row->object());
            button->object().setLocalPosition({left + width * 0.5f, 0.0f, 0.0f});
            left += width + gap;
            row->setH(button->h());
        }
        row->setW(innerWidth());
        foot().add(*row);
    }
}
