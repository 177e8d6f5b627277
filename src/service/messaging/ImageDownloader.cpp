/*
 * Fetches pictures for components and shares one fetch among those who ask for the same address.
 * Download adds the receiver to the address's entry and queues the address; fetchNext starts a few
 * at a time. Each goes through lookUp in the cache and, if it isn't there, through download, which
 * tests and stores the file in the background. Every path must reach end exactly once, for it
 * frees the place, hands out the file and starts the next. The background work uses copies and
 * leaves the members alone.
 */
#include "service/messaging/ImageDownloader.h"

#include <algorithm>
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
File newFile(const InboxCache& cache, const std::string& name, const File& file) {
    const Vec2 justToSee(1.0f);
    // A decode to a tiny size is enough as a test. The exception makes the background task fail,
    // which download logs and passes on as no file.
    if (!decodePicture(std::as_bytes(std::span(*file)), justToSee)) throw std::runtime_error("this is no picture");
    cache.write(name, *file);
    return file;
}

std::string fileNameOf(const std::string& address) {
    // The hash makes a file name of fixed length from an address, whatever characters that has.
    // The letters become capitals, "0a1f" to "0A1F"; another spelling could miss files that are
    // already in the cache.
    std::string name = toHex(Crypto::md5(address));
    for (char& digit : name)
        if ('a' <= digit && digit <= 'f') digit = static_cast<char>(digit - 'a' + 'A');
    return name;
}

}  // namespace

ImageDownloader& ImageDownloader::Instance() {
    static ImageDownloader downloader;
    return downloader;
}

void ImageDownloader::Download(const std::string& url, Component& owner, Receiver onFile) {
    // An owner waits for one picture at a time, so its older request goes, and those of dead
    // owners with it. This comes before the address is tested: a bad one cancels the older request
    // as well.
    for (auto& [other, picture] : pictures)
        std::erase_if(picture.waiting, [&](const Waiting& one) { return !one.owner || one.owner == &owner; });
    const std::optional<WebAddress> parsed = WebAddress::parse(url);
    if (!parsed) {
        logWarning("[QVX+] Image URL is not valid");
        // Goes through callLater so that the receiver doesn't run while Download is still at work.
        return callLater(owner, 0.0f, [onFile = std::move(onFile)] { onFile(nullptr); });
    }
    const std::string address = parsed->text();
    Picture& picture = pictures[address];
    picture.waiting.push_back({owner, std::move(onFile)});
    // The flag is set from the moment of queueing, so an address stands in the queue once, however
    // many ask for it.
    if (std::exchange(picture.isOnItsWay, true)) return;
    queue.push_back(address);
    fetchNext();
}

void ImageDownloader::fetchNext() {
    constexpr int mostAtOnce = 3;
    while (!queue.empty() && onTheirWay < mostAtOnce) {
        // Moved out of the queue, because a reference to its front would dangle after pop_front.
        const std::string address = std::move(queue.front());
        queue.pop_front();
        const auto isThere = [](const Waiting& one) { return bool(one.owner); };
        // Owners may have died or moved on while the address was queued; then it is dropped
        // without taking a place.
        if (std::ranges::any_of(pictures[address].waiting, isThere)) {
            ++onTheirWay;
            lookUp(address);
        } else {
            pictures.erase(address);  // a list that is flung passes many
        }
    }
}

void ImageDownloader::lookUp(const std::string& address) {
    const auto read = [cache = InboxCache::images(), name = fileNameOf(address)] { return cachedFile(cache, name); };
    workInBackground(read).onEnd([this, address](const Task<File>& known) {
        if (known.hasSucceeded() && known.value())
            end(address, known.value());
        else
            download(address);
    });
}

void ImageDownloader::download(const std::string& address) {
    const auto onReply = [this, address](const Task<HttpReply>& reply) {
        if (const std::string problem = problemOf(reply); !problem.empty()) {
            logError("[QVX+] Image download error: {}", problem);
            return end(address, {});
        }
        const auto keep = [cache = InboxCache::images(), name = fileNameOf(address),
                           file = std::make_shared<const std::string>(reply.value().body)] {
            return newFile(cache, name, file);
        };
        workInBackground(keep).onEnd([this, address](const Task<File>& kept) {
            if (!kept.hasSucceeded()) logError("[QVX+] Image download error: {}", kept.failure().message);
            end(address, kept.hasSucceeded() ? kept.value() : nullptr);
        });
    };
    constexpr float longestDownload = 60.0f;  // seconds
    constexpr int longestSilence = 8;         // seconds; others wait for its place
    constexpr size_t largestFile = 6 << 20;   // bytes; a photograph of 12 megapixels
    askWeb({.address = address,
            .timeoutSeconds = longestDownload,
            .silentSeconds = longestSilence,
            .longestAnswer = largestFile})
        .onEnd(onReply);
}

void ImageDownloader::end(const std::string& address, const File& file) {
    --onTheirWay;
    Picture& picture = pictures[address];
    picture.isOnItsWay = false;
    // A copy, because the entry may be erased below, and a receiver may call Download, which
    // changes the waiting lists. For the same reason the place and the flag are given back before
    // anyone is called.
    const std::vector<Waiting> waiting = picture.waiting;
    const bool isThere = file && hasRoomFor(file);
    if (isThere) pictures.erase(address);  // else those who wait have another chance
    // Tested right before each call, as an earlier receiver may have destroyed this owner.
    for (const Waiting& one : waiting)
        if (one.owner) one.onFile(isThere ? file : nullptr);
    fetchNext();
}

bool ImageDownloader::hasRoomFor(const File& file) {
    constexpr size_t mostBytes = 20 << 20;
    size_t bytes = file->size();
    std::erase_if(shown, [&](const auto& other) {
        // The list holds weak pointers, so it keeps no file alive; those that nobody holds any
        // more drop out here. With 15 MiB still held, a file of 4 MiB fits under the 20, but one
        // of 6 MiB doesn't.
        const File held = other.lock();
        if (held) bytes += held->size();
        return !held;
    });
    if (bytes <= mostBytes) return shown.push_back(file), true;
    logWarning("[QVX+] There are too many large pictures at once: one is left out");
    return false;
}
