#include "service/screens/InboxPostSheet.h"

#include <algorithm>
#include <utility>

#include "engine/text/Markup.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/tools/Utf8.h"
#include "framework/widgets/UIO_RichText.h"
#include "framework/widgets/UIO_TextButton.h"
#include "framework/widgets/UIO_WebPicture.h"
#include "service/core/QuivexManager.h"
#include "service/core/corvellPlusSystem.h"
#include "service/messaging/ImageDownloader.h"

namespace {

constexpr float textSize = 24.0f, subjectSize = 32.0f;
constexpr float widestButton = 340.0f, gap = 16.0f;
constexpr size_t buttonsPerRow = 3, mostButtonsAtFoot = 6;  // more go with the text

// Whether most of it is Arabic or Hebrew. In any other text each paragraph goes by its own first letter.
bool runsToTheLeft(std::string_view markup) {
    const std::string plain = readMarkup(markup).text;
    std::string_view text = plain;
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
    const PostTranslation& translation = QuivexManager::translationOf(post);
    const std::string subject(wholeCharacters(translation.subject, longestText));
    std::map<const RichTextBlock*, std::string> markups;
    size_t room = longestText - subject.size();
    for (const RichInboxPostBlock& block : translation.Blocks()) {
        const RichTextBlock* text = std::get_if<RichTextBlock>(&block);
        if (text) room -= (markups[text] = text->MarkupText(Placements::GetCustomValue, room)).size();
    }
    return workInBackground([subject, markups = std::move(markups), width] {
        const auto pagesOf = [width](const std::string& text, float size) {
            return TextLayout::pagesOf(text, {.font = std::string(Palette::font_body),
                                              .size = size,
                                              .width = width,
                                              .isRightToLeft = runsToTheLeft(text)});
        };
        Texts texts{.subject = pagesOf(subject, subjectSize)};
        for (const auto& [block, markup] : markups) texts.blocks[block] = pagesOf(markup, textSize);
        return texts;
    });
}

// Where each kind of block goes: one that is missing here doesn't compile.
struct InboxPostSheet::Filler {
    InboxPostSheet& sheet;
    const Texts& texts;
    std::vector<const ButtonBlock*> buttons = {};

    void operator()(const RichTextBlock& text) { sheet.addText(texts.blocks.at(&text)); }
    void operator()(const ImageBlock& image) { sheet.addPicture(image); }
    void operator()(const ButtonBlock& button) { buttons.push_back(&button); }
};

void InboxPostSheet::fill(std::shared_ptr<RichInboxPost> shown, const Texts& texts) {
    post = std::move(shown);
    translation = &QuivexManager::translationOf(*post);
    if (!hasWholeTitle()) addText(texts.subject);
    Filler filler{*this, texts};
    for (const RichInboxPostBlock& block : translation->Blocks()) std::visit(filler, block);
    addButtons(filler.buttons);
    settle();
}

void InboxPostSheet::addText(const Pages& pages) {
    for (const std::shared_ptr<const TextLayout>& page : pages) {
        auto* shown = uiScreen()->createCustomObject<UIO_RichText>("text");
        shown->scroll = scroll();
        shown->onLink = [this](const std::string& link) { translation->press(link); };
        shown->show(page);
        if (page == pages.front())
            body().add(*shown);
        else
            body().add(*shown, {.gap = 0.0f});
    }
}

void InboxPostSheet::addPicture(const ImageBlock& image) {
    if (image.Url.empty()) return;
    constexpr float usualShape = 0.55f;     // height for a width, until it is there
    constexpr float shareOfScreen = 0.85f;  // so that wide screens have room for the text as well
    const float width = std::min(innerWidth(), uiScreen()->height() * shareOfScreen);
    auto* picture = uiScreen()->createCustomObject<UIO_WebPicture>("picture");
    picture->build({width, width * usualShape}, PictureFit::Width);
    const auto takeRoom = [this, picture](bool isThere) {
        picture->setVisible(isThere);
        settle();
    };
    picture->onShown = [this] { settle(); };
    picture->onFailed = [takeRoom] { takeRoom(false); };
    body().add(*picture);
    if (translation->OnButtonClick && !image.clickUrl.empty())
        scroll()->addButton(*picture, [this, link = image.clickUrl] { translation->OnButtonClick(link); },
                            {.growth = 1.01f});
    ImageDownloader::Instance().Download(image.Url, *picture, [picture, takeRoom](const auto& file) {
        takeRoom(file != nullptr);
        picture->showFile(file);
    });
}

void InboxPostSheet::addButtons(const std::vector<const ButtonBlock*>& buttons) {
    const bool isAtFoot = buttons.size() <= mostButtonsAtFoot;
    for (size_t first = 0; first < buttons.size(); first += buttonsPerRow) {
        const size_t end = std::min(first + buttonsPerRow, buttons.size());
        const auto count = static_cast<float>(end - first);
        const float width = std::min((innerWidth() - (count - 1.0f) * gap) / count, widestButton);
        auto* row = uiScreen()->createCustomObject<RVBaseObject>("buttons");
        float left = -0.5f * (count * width + (count - 1.0f) * gap);
        for (size_t number = first; number < end; ++number) {
            auto* button = uiScreen()->createCustomObject<UIO_TextButton>("postButton");
            button->build(buttons[number]->Label,
                          {.width = width, .color = Palette::gcol_btnOrange, .scroll = isAtFoot ? nullptr : scroll()},
                          [this, link = buttons[number]->Url] { translation->press(link); });
            button->object().setParent(&row->object());
            button->object().setLocalPosition({left + width * 0.5f, 0.0f, 0.0f});
            left += width + gap;
            row->setH(button->h());
        }
        row->setW(innerWidth());
        (isAtFoot ? foot() : body()).add(*row);
    }
}
