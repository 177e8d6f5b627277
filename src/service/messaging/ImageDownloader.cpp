#include "service/messaging/ImageDownloader.h"

#include <optional>
#include <span>
#include <utility>

#include "engine/crypto/Crypto.h"
#include "engine/crypto/Encoding.h"
#include "engine/log/Log.h"
#include "engine/net/Http.h"
#include "engine/net/WebAddress.h"
#include "engine/pictures/Decoder.h"
#include "service/messaging/InboxCache.h"

namespace {

using File = ImageDownloader::File;

File cachedFile(const InboxCache& cache, const std::string& name) {
    std::optional<std::string> content = cache.read(name);
    return content ? std::make_shared<const std::string>(std::move(*content)) : nullptr;
}

// Only what can be shown gets into the cache.
File newFile(const InboxCache& cache, const std::string& name, const std::string& content) {
    if (!decodePicture(std::as_bytes(std::span(content)))) throw std::runtime_error("this is no picture");
    cache.write(name, content);
    return std::make_shared<const std::string>(content);
}

}  // namespace

ImageDownloader& ImageDownloader::Instance() {
    static ImageDownloader downloader;
    return downloader;
}

void ImageDownloader::Download(const std::string& url, Component& owner, Receiver onFile) {
    const std::optional<WebAddress> parsed = WebAddress::parse(url);
    if (!parsed) return logWarning("[QVX+] Image URL is not valid");
    const std::string address = parsed->text();
    Picture& picture = pictures[address];
    std::erase_if(picture.waiting, [](const Waiting& one) { return !one.owner; });
    picture.waiting.push_back({owner, std::move(onFile)});
    if (std::exchange(picture.isOnItsWay, true)) return;

    std::string name = toHex(Crypto::md5(address));
    for (char& digit : name)
        if ('a' <= digit && digit <= 'f') digit = static_cast<char>(digit - 'a' + 'A');
    const auto lookUp = [cache = InboxCache::images(), name] { return cachedFile(cache, name); };
    workInBackground(lookUp).onEnd([this, address, name](const Task<File>& known) {
        if (known.hasSucceeded() && known.value())
            end(address, known.value());
        else
            fetch(address, name);
    });
}

void ImageDownloader::fetch(const std::string& address, const std::string& fileName) {
    const auto onReply = [this, address, fileName](const Task<HttpReply>& reply) {
        if (!reply.hasSucceeded() || !reply.value().isGood()) {
            logError("[QVX+] Image download error: {}", reply.hasSucceeded()
                                                            ? fmt::format("the server answers {}", reply.value().status)
                                                            : reply.failure().message);
            return end(address, {});
        }
        const auto keep = [cache = InboxCache::images(), fileName, content = reply.value().body] {
            return newFile(cache, fileName, content);
        };
        workInBackground(keep).onEnd([this, address](const Task<File>& kept) {
            if (!kept.hasSucceeded()) logError("[QVX+] Image download error: {}", kept.failure().message);
            end(address, kept.hasSucceeded() ? kept.value() : nullptr);
        });
    };
    constexpr float longestDownload = 60.0f;  // seconds
    askWeb({.address = address, .timeoutSeconds = longestDownload}).onEnd(onReply);
}

void ImageDownloader::end(const std::string& address, const File& file) {
    const auto found = pictures.find(address);
    if (found == pictures.end()) return;
    found->second.isOnItsWay = false;
    if (!file) return;  // those who wait have another chance
    const std::vector<Waiting> waiting = std::move(found->second.waiting);
    pictures.erase(found);
    for (const Waiting& one : waiting)
        if (one.owner) one.onFile(file);
}
