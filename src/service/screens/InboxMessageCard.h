// A post in the inbox's list: its picture, what it is about, and a mark while it is unread.
#pragma once

#include <memory>

#include "engine/routines/Routine.h"
#include "framework/sprites/RVBaseObject.h"
#include "service/messaging/RichInboxPost.h"

class UIO_RichText;
class UIO_SlicedPanel;
class UIO_WebPicture;

class InboxMessageCard : public RVBaseObject {
public:
    static constexpr float height = 118.0f;

    void build(float width);
    void SetPost(const std::shared_ptr<RichInboxPost>& post);  // lists hand their cards on from post to post
    const std::shared_ptr<RichInboxPost>& post() const { return shown; }

    float w() const override { return ownWidth; }
    float h() const override { return height; }

private:
    Routine showTexts();

    std::shared_ptr<RichInboxPost> shown;
    RoutineRef showingTexts;
    float ownWidth = 100.0f;
    Ref<UIO_SlicedPanel> frame;
    Ref<UIO_WebPicture> thumbnail;
    Ref<UIO_RichText> labels, subject;
    Ref<RVBaseObject> letters;  // in place of a picture
    Ref<RVBaseObject> unreadIcon;
};
