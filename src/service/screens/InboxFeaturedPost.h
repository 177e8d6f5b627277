// The post that the company puts beside the list: its picture, what it is about, and its button.
#pragma once

#include <memory>

#include "framework/sprites/RVBaseObject.h"
#include "service/messaging/RichInboxPost.h"

class UIO_Column;

class InboxFeaturedPost : public RVBaseObject {
public:
    void build(float width, float height, std::shared_ptr<RichInboxPost> shown);

private:
    void addPicture(const ImageBlock& image, float height);
    void addButton(const ButtonBlock& button);
    void follow(const std::string& link);

    std::shared_ptr<RichInboxPost> post;
    Ref<UIO_Column> content;  // above the button
};
