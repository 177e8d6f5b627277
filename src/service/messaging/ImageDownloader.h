// Pictures of posts: each is fetched once, kept for a while, and handed out as the file that it is.
//
//     ImageDownloader::Instance().Download(post.thumbnailUrl, *picture, [picture](const auto& file) {
//         picture->showFile(file);
//     });
#pragma once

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

    // The file holds a picture. Never called at once, and not at all when the owner dies first. Should
    // the download fail, whoever asks for the same picture next brings it to all who still wait.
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

    void fetch(const std::string& address, const std::string& fileName);
    void end(const std::string& address, const File& file);  // no file: it failed

    std::map<std::string, Picture> pictures;  // by address
};
