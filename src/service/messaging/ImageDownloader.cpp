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

ImageDownloader downloader;

// Only what can be shown gets into the cache.
std::filesystem::path keepIfSound(const InboxCache& cache, const std::string& name, const std::string& content) {
    if (!decodePicture(std::as_bytes(std::span(content)))) throw std::runtime_error("this is no picture");
    const std::optional<std::filesystem::path> file = cache.write(name, content);
    if (!file) throw std::runtime_error("it can't be kept");
    return *file;
}

}  // namespace

ImageDownloader& ImageDownloader::Instance() { return downloader; }
void ImageDownloader::reset() { downloader = {}; }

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
    const InboxCache cache = InboxCache::images();
    const auto lookUp = [cache, name] { return cache.find(name).value_or(std::filesystem::path()); };
    workInBackground(lookUp).onEnd([this, address, name](const Task<std::filesystem::path>& known) {
        if (known.hasSucceeded() && !known.value().empty())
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
            return keepIfSound(cache, fileName, content);
        };
        workInBackground(keep).onEnd([this, address](const Task<std::filesystem::path>& kept) {
            if (!kept.hasSucceeded()) logError("[QVX+] Image download error: {}", kept.failure().message);
            end(address, kept.hasSucceeded() ? kept.value() : std::filesystem::path());
        });
    };
    constexpr float longestDownload = 60.0f;  // seconds
    askWeb({.address = address, .timeoutSeconds = longestDownload}).onEnd(onReply);
}

void ImageDownloader::end(const std::string& address, const std::filesystem::path& file) {
    const auto found = pictures.find(address);
    if (found == pictures.end()) return;
    found->second.isOnItsWay = false;
    if (file.empty()) return;  // those who wait have another chance
    const std::vector<Waiting> waiting = std::move(found->second.waiting);
    pictures.erase(found);
    for (const Waiting& one : waiting)
        if (one.owner) one.onFile(file);
}
