/*
 * Turns a post into a sheet in two stages. layOut gathers the texts and breaks them into pages in
 * the background, keyed by the address of their block; fill then has a Filler go through the same
 * blocks and note a step for each piece, and does a few steps a frame. So fill needs the very post
 * that layOut was given. Pictures arrive later still, and settleSoon rearranges the sheet around
 * them without moving what is being read.
 */
#include "service/screens/InboxPostSheet.h"

#include <algorithm>
#include <deque>
#include <functional>
#include <utility>

#include "engine/log/Log.h"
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
constexpr size_t mostPages = 200;                           // a few thousand lines

// Whether most of it is Arabic or Hebrew. In any other text each paragraph goes by its own first letter.
bool runsToTheLeft(std::string_view markup) {
    // Signs below 'A', such as digits and spaces, count for neither side. Ten Hebrew letters among
    // eight Latin ones give 20 > 18 and run to the left; an even split or an empty text doesn't.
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
    std::vector<std::pair<const RichTextBlock*, std::string>> markups;
    // All texts share this room: each may use what the ones before it left. MarkupText has to keep
    // within it, since the subtraction below would wrap around.
    size_t room = longestText;
    for (const RichInboxPostBlock& block : translation.Blocks())
        if (const RichTextBlock* text = std::get_if<RichTextBlock>(&block)) {
            markups.emplace_back(text, text->MarkupText(Placements::GetCustomValue, room));
            room -= markups.back().second.size();
        }
    constexpr size_t longestSubject = 2000;
    const std::string subject(wholeCharacters(translation.subject, longestSubject));
    // The work owns its strings and uses the block pointers only as keys, without looking into the
    // post.
    return workInBackground([subject, markups = std::move(markups), width] {
        const auto pagesOf = [width](const std::string& text, float size) {
            return TextLayout::pagesOf(text, {.font = std::string(Palette::font_body),
                                              .size = size,
                                              .width = width,
                                              .isRightToLeft = runsToTheLeft(text)});
        };
        Texts texts{.subject = pagesOf(subject, subjectSize)};
        size_t pagesLeft = mostPages;
        for (const auto& [block, markup] : markups) {
            Pages& pages = texts.blocks[block] = pagesOf(markup, textSize);
            // The pages are limited for all blocks together. If the first has 150 and the second
            // 80, the second is cut to 50 and later ones to none. Those still get an entry, which
            // the Filler's at() needs.
            if (pages.size() > pagesLeft) {
                logWarning("[QVX+] This post has too many lines, and ends before its end");
                pages.resize(pagesLeft);
            }
            pagesLeft -= pages.size();
        }
        return texts;
    });
}

// Where each kind of block goes: one that is missing here doesn't compile. What is to be done is done later.
class InboxPostSheet::Filler {
public:
    // The steps hold this Filler and references into the texts, so both have to stay where they
    // are until the last step is done. The buttons come last, when all of them have been gathered.
    Filler(InboxPostSheet& sheet, const Texts& texts) : sheet(sheet), texts(texts) {
        if (!sheet.hasWholeTitle()) addText(texts.subject);
        for (const RichInboxPostBlock& block : sheet.translation->Blocks()) std::visit(*this, block);
        addButtons();
    }

    void operator()(const RichTextBlock& text) { addText(texts.blocks.at(&text)); }
    void operator()(const ImageBlock& image) {
        steps.push_back([this, &image] { sheet.addPicture(image); });
    }
    void operator()(const ButtonBlock& button) { buttons.push_back(&button); }

    std::deque<std::function<void()>> steps;

private:
    void addText(const Pages& pages) {
        for (const auto& page : pages)
            steps.push_back([this, &page, gap = page == pages.front() ? UIO_Column::Place().gap : 0.0f] {
                sheet.addText(page, gap);
            });
    }
    // At the foot they come first, so that it doesn't push the page away once that is there.
    void addButtons() {
        // Five buttons make rows of three and two, put in as steps 0 and 1. Seven are too many for
        // the foot: their rows of three, three and one go behind the text. The rows are views into
        // buttons, which must not grow after this.
        const bool isAtFoot = buttons.size() <= mostButtonsAtFoot;
        const std::span<const ButtonBlock* const> all(buttons);
        for (size_t first = 0; first < all.size(); first += buttonsPerRow) {
            const auto row = all.subspan(first, std::min(buttonsPerRow, all.size() - first));
            const auto place =
                isAtFoot ? steps.begin() + static_cast<std::ptrdiff_t>(first / buttonsPerRow) : steps.end();
            steps.insert(place, [this, row, isAtFoot] { sheet.addButtons(row, isAtFoot); });
        }
    }

    InboxPostSheet& sheet;
    const Texts& texts;
    std::vector<const ButtonBlock*> buttons;
};

Routine InboxPostSheet::fill(std::shared_ptr<RichInboxPost> shown, Texts texts) {
    // Links and buttons use the translation long after the filling, so the sheet keeps the post.
    post = std::move(shown);
    translation = &QuivexManager::translationOf(*post);
    constexpr size_t stepsPerFrame = 6;
    const Filler filler(*this, texts);
    for (size_t done = 0; done < filler.steps.size(); ++done) {
        // Fourteen steps settle after 6, after 12 and at the end, so each batch is in place before
        // the frame is drawn.
        if (done > 0 && done % stepsPerFrame == 0) {
            settle();
            co_await nextFrame();
        }
        filler.steps[done]();
    }
    settle();
}

void InboxPostSheet::addText(const std::shared_ptr<const TextLayout>& page, float gap) {
    auto* shown = uiScreen()->createCustomObject<UIO_RichText>("text");
    shown->scroll = scroll();
    shown->onLink = [this](const std::string& link) { translation->press(link); };
    shown->show(page);
    body().add(*shown, {.gap = gap});
}

void InboxPostSheet::addPicture(const ImageBlock& image) {
    if (image.Url.empty()) return;
    constexpr float usualShape = 0.55f;     // height for a width, until it is there
    constexpr float shareOfScreen = 0.85f;  // so that wide screens have room for the text as well
    // On a screen 720 high a picture is at most 612 wide, and about 337 high until its real shape
    // is known.
    const float width = std::min(innerWidth(), uiScreen()->height() * shareOfScreen);
    auto* picture = uiScreen()->createCustomObject<UIO_WebPicture>("picture");
    picture->build({width, width * usualShape}, PictureFit::Width);
    const auto takeRoom = [this, picture](bool isThere) {
        picture->setVisible(isThere);
        settleSoon();
    };
    // The real height may differ from the assumed one, so what lies below has to move.
    picture->onShown = [this] { settleSoon(); };
    picture->onFailed = [takeRoom] { takeRoom(false); };
    body().add(*picture);
    if (translation->OnButtonClick && !image.clickUrl.empty())
        scroll()->addButton(*picture, [this, link = image.clickUrl] { translation->OnButtonClick(link); },
                            {.growth = 1.01f});
    ImageDownloader::Instance().Download(image.Url, *picture, [picture, takeRoom](const auto& file) {
        // No file hides the picture, and so does a file that can't be shown, through onFailed.
        takeRoom(file != nullptr);
        picture->showFile(file);
    });
}

void InboxPostSheet::settleSoon() {
    // The first call plans the work and the others find the flag set. It is cleared before
    // settling, so that a call made during that plans another round.
    if (std::exchange(settlesSoon, true)) return;
    const auto arrange = [this] {
        settlesSoon = false;
        const UIO_RichText* read = textAtTheTop();
        const float place = read ? read->ly() : 0.0f;
        settle();
        // If a picture above grows by 100, the text's place goes from -500 to -600 and the offset
        // rises by 100, which keeps the line under the reader's eyes.
        if (read && read->ly() != place) scroll()->jumpTo(scroll()->offset() + place - read->ly());
    };
    callLater(*this, 0.0f, arrange);
}

const UIO_RichText* InboxPostSheet::textAtTheTop() const {
    // Places in the body fall as one goes down, while the offset rises: at offset 300 the edge is
    // -300, and a text from -200 to -450 is cut by it. One that begins exactly at the edge doesn't
    // count.
    const float edge = -scroll()->offset();
    for (const UIO_RichText* text : body().object().getAllBelow<UIO_RichText>())
        if (text->lBorderTop() > edge && edge > text->lBorderBottom()) return text;
    return nullptr;
}

void InboxPostSheet::addButtons(std::span<const ButtonBlock* const> buttons, bool isAtFoot) {
    const auto count = static_cast<float>(buttons.size());
    // Three buttons in 784 get (784 - 32) / 3, about 251 each. Two would get 384 and are held to
    // 340; their row then starts at -348, with centres at -178 and 178.
    const float width = std::min((innerWidth() - (count - 1.0f) * gap) / count, widestButton);
    auto* row = uiScreen()->createCustomObject<RVBaseObject>("buttons");
    float left = -0.5f * (count * width + (count - 1.0f) * gap);
    for (const ButtonBlock* shown : buttons) {
        auto* button = uiScreen()->createCustomObject<UIO_TextButton>("postButton");
        button->build(shown->Label,
                      {.width = width, .color = Palette::gcol_btnOrange, .scroll = isAtFoot ? nullptr : scroll()},
                      [this, link = shown->Url] { translation->press(link); });
        button->object().setParent(&row->object());
        button->object().setLocalPosition({left + width * 0.5f, 0.0f, 0.0f});
        left += width + gap;
        row->setH(button->h());
    }
    row->setW(innerWidth());
    (isAtFoot ? foot() : body()).add(*row);
}
