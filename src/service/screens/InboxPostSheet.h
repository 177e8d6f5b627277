// An opened post: texts and pictures as they were written, and its buttons at the foot.
//
// Long texts take a while to lay out, so that happens first and in the background:
//
//     const Task<InboxPostSheet::Texts> texts = InboxPostSheet::layOut(*post, width);
//     co_await texts;
//     co_await sheet.fill(post, texts.value());
#pragma once

#include <map>
#include <memory>
#include <span>
#include <vector>

#include "engine/routines/Task.h"
#include "engine/text/TextLayout.h"
#include "framework/widgets/UIO_Sheet.h"
#include "service/messaging/RichInboxPost.h"

class UIO_RichText;

class InboxPostSheet : public UIO_Sheet {
public:
    using Pages = std::vector<std::shared_ptr<const TextLayout>>;  // one below the other
    struct Texts {
        Pages subject;  // for whom the title has no room
        std::map<const RichTextBlock*, Pages> blocks;
    };
    static Task<Texts> layOut(const RichInboxPost& post, float width);

    Routine fill(std::shared_ptr<RichInboxPost> shown, Texts texts);  // some pieces a frame: a hundred would be felt

private:
    class Filler;

    void addText(const std::shared_ptr<const TextLayout>& page, float gap);
    void addPicture(const ImageBlock& image);
    void addButtons(std::span<const ButtonBlock* const> buttons, bool isAtFoot);  // side by side
    void settleSoon();  // once, however many pictures come or fail in a frame; what is read stays where it is
    const UIO_RichText* textAtTheTop() const;  // that the upper edge of the window cuts; none: he begins to read

    std::shared_ptr<RichInboxPost> post;
    const PostTranslation* translation = nullptr;  // of the post
    bool settlesSoon = false;
};
