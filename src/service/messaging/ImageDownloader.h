// Pictures of posts: each is fetched once, kept for a while, and handed out as a file.
//
//     ImageDownloader::Instance().Download(post.thumbnailUrl, *this, [this](const auto& file) {
//     picture->showFile(file); });
#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/scene/Component.h"

class ImageDownloader {
public:
    static ImageDownloader& Instance();

    using Receiver = std::function<void(const std::filesystem::path& file)>;

    // The file is there, and holds a picture. Never called at once, and not at all when the owner dies first. Should
    // the download fail, whoever asks for the same picture next brings it to all who still wait.
    void Download(const std::string& url, Component& owner, Receiver onFile);

    static void reset();  // for tests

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
    void end(const std::string& address, const std::filesystem::path& file);  // no file: it failed

    std::map<std::string, Picture> pictures;  // by address
};
