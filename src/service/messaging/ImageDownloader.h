// Pictures of posts: each is fetched once, kept for a while, and handed out as the file that it is. Only some are on
// their way at once, and all that are on show share one limit: a letter may name hundreds of photographs.
//
//     ImageDownloader::Instance().Download(post.thumbnailUrl, *picture, [picture](const auto& file) {
//         picture->showFile(file);
//     });
#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/Component.h"

class ImageDownloader {
public:
    static ImageDownloader& Instance();

    using File = std::shared_ptr<const std::string>;
    using Receiver = std::function<void(const File& file)>;

    // The file holds a picture; or there is none, for it can't be had. Then whoever asks for the same one later brings
    // it to all who were told so. Never called at once, and not at all when the owner dies first or asks for another.
    void Download(const std::string& url, Component& owner, Receiver onFile);

private:
    struct Waiting {
        Ref<Component> owner;
        Receiver onFile;
    };
    struct Picture {
        bool isOnItsWay = false;
        std::vector<Waiting> waiting;
    };

    void fetchNext();
    void lookUp(const std::string& address);
    void download(const std::string& address);
    void end(const std::string& address, const File& file);  // no file: it failed
    bool hasRoomFor(const File& file);

    std::map<std::string, Picture> pictures;  // by address
    std::deque<std::string> queue;            // addresses that wait for their turn
    int onTheirWay = 0;
    std::vector<std::weak_ptr<const std::string>> shown;  // what somebody still holds
};
