/*
 * Brings pictures from files and memory to the graphics device, and back. A file is read on a
 * thread of its own while its texture waits in unsent(); sendFinished() sends those that are
 * ready, and bind() sends at first use, waiting if it must. Pictures from memory and targets keep
 * their pixels in `own` until then. Image has its upper row first and the device its lower one, so
 * rows are turned over on the way in either direction.
 */
#include "engine/render/DeviceTexture.h"

#include <algorithm>
#include <array>
#include <epoxy/gl.h>
#include <map>
#include <thread>
#include <utility>

#include "engine/log/Log.h"
#include "engine/render/LookChanges.h"
#include "engine/resources/Resources.h"
#include "engine/routines/Turns.h"
#include "engine/scene/Fields.h"

namespace {

constexpr int bytesPerPixel = 4;

// Never given back to the system: fonts and other statics hold textures until the process ends.
std::vector<DeviceTexture*>& unsent() {
    static std::vector<DeviceTexture*>& textures = *new std::vector<DeviceTexture*>;
    return textures;
}

// Sheets come by the dozen, each with a thread of its own; the main thread keeps a core.
Turns cores(std::max(1, static_cast<int>(std::thread::hardware_concurrency()) - 1));

// Runs on the reading thread and leaves logging and device calls to send().
std::optional<Image> readTurnedOver(const std::filesystem::path& file) {
    const Turns::Turn turn(cores);
    std::optional<Image> image = readPng(file);
    if (image) image = turnedOver(std::move(*image));
    return image;
}

// The pixels start as zeros, which is transparent black. The sizes are widened before they are
// multiplied, so that large ones don't overflow an int.
Image blank(int width, int height) {
    return {.width = width,
            .height = height,
            .pixels = std::vector<uint8_t>(static_cast<size_t>(width) * static_cast<size_t>(height) * bytesPerPixel)};
}

Image chequered() {
    constexpr int side = 64, square = 16;
    Image image = blank(side, side);
    for (int y = 0; y < side; ++y) {
        for (int x = 0; x < side; ++x) {
            // Pixel (20, 5) lies in square (1, 0), an odd sum, and is dark; (20, 20) lies in (1,
            // 1) and is bright.
            const bool isBright = (x / square + y / square) % 2 == 0;
            const std::array<uint8_t, bytesPerPixel> color = {uint8_t(isBright ? 255 : 20), 0,
                                                              uint8_t(isBright ? 220 : 20), 255};
            std::ranges::copy(color, image.pixels.begin() + (y * side + x) * std::ssize(color));
        }
    }
    return image;
}

}  // namespace

std::shared_ptr<Texture> Texture::load(std::string_view path) {
    // Holds the textures weakly: those who load the same file share one while somebody keeps it,
    // and after that it is read again.
    static std::map<std::string, std::weak_ptr<Texture>, std::less<>> known;
    const std::filesystem::path file = Resources::find(path, {".png"});
    std::weak_ptr<Texture>& place = known[file.string()];
    if (std::shared_ptr<Texture> texture = place.lock()) return texture;
    // Only the size is read here, so that it is known at once while the pixels are still on their
    // way.
    const std::optional<Image> size = file.empty() ? std::nullopt : readPngSize(file);
    if (!size) {
        if (!file.empty()) logError("'{}' is no picture", file.string());
        return nullptr;
    }
    const auto texture = std::make_shared<DeviceTexture>(file.stem().string(), file, *size);
    place = texture;
    return texture;
}

std::shared_ptr<Texture> Texture::fromImage(std::string name, Image image) {
    return std::make_shared<DeviceTexture>(std::move(name), std::move(image));
}

std::shared_ptr<Texture> Texture::standIn() {
    static const std::shared_ptr<Texture> texture = fromImage("missing", chequered());
    return texture;
}

std::shared_ptr<Texture> Texture::target(std::string name, int width, int height) {
    return std::make_shared<DeviceTexture>(std::move(name), std::max(width, 1), std::max(height, 1));
}

void Texture::setFilter(TextureFilter newFilter) {
    // Only a real change counts. The device hears of it at the next bind().
    if (std::exchange(filter, newFilter) != newFilter) ++LookChanges::count;
}

DeviceTexture::DeviceTexture(std::string name, std::filesystem::path path, const Image& size) : file(std::move(path)) {
    ownName = std::move(name);
    ownWidth = size.width;
    ownHeight = size.height;
    // Without a device nothing is read ahead; send() starts the reading if it is needed after all.
    if (DeviceHandle::hasDevice()) startReading();
}

DeviceTexture::DeviceTexture(std::string name, Image image) : own(std::move(image)) {
    ownName = std::move(name);
    ownWidth = own.width;
    ownHeight = own.height;
    // Too few pixels are filled up with zeros, or the device would read past the end of the
    // buffer.
    own.pixels.resize(static_cast<size_t>(ownWidth) * static_cast<size_t>(ownHeight) * bytesPerPixel);
}

DeviceTexture::DeviceTexture(std::string name, int width, int height) : isTarget(true) {
    ++LookChanges::count;
    ownName = std::move(name);
    ownWidth = width;
    ownHeight = height;
}

// Otherwise sendFinished() would reach a destroyed texture through the list.
DeviceTexture::~DeviceTexture() { std::erase(unsent(), this); }

void DeviceTexture::startReading() {
    // The thread gets its own copy of the path, so write() may clear `file` in the meantime.
    reading = std::async(std::launch::async, readTurnedOver, file);
    unsent().push_back(this);
}

void DeviceTexture::sendFinished() {
    const auto isDone = [](const DeviceTexture* texture) {
        return texture->reading.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
    };
    // Sends at most one picture a call, which spreads the cost of many over several frames.
    // Waiting for zero seconds merely asks whether the reading is done.
    const auto done = std::ranges::find_if(unsent(), isDone);
    if (done != unsent().end()) (*done)->send();
}

void DeviceTexture::send() {
    texture = DeviceHandle(DeviceHandle::Kind::Texture);
    glBindTexture(GL_TEXTURE_2D, texture.get());
    const GLint wrap =
        isTarget ? GL_CLAMP_TO_EDGE : GL_REPEAT;  // the edge of a ground tile must not mix with the other
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
    sendFilter();

    if (isTarget) {
        sendPixels(own.pixels.empty() ? blank(ownWidth, ownHeight) : turnedOver(own));
        // From now on the device's copy is the one that counts, as it is drawn into. Other
        // pictures from memory keep theirs, to be sent again to a later device.
        own.pixels.clear();
    } else if (file.empty()) {
        sendPixels(turnedOver(own));
    } else {
        // The result can be fetched only once, so after letGo() or a change of device the file is
        // read anew, and get() waits for it here.
        if (!reading.valid()) startReading();
        std::optional<Image> image = reading.get();
        if (!image) logError("the picture '{}' is broken", file.string());
        sendPixels(image ? *image : chequered());
    }
    std::erase(unsent(), this);
}

void DeviceTexture::sendFilter() {
    sentFilter = filter;
    const GLint filtering = filter == TextureFilter::Point ? GL_NEAREST : GL_LINEAR;
    // The device's default for shrinking expects mipmaps; without this setting the texture would
    // be incomplete, as none are made.
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filtering);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filtering);
}

void DeviceTexture::sendPixels(const Image& image) {
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, image.width, image.height, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 image.pixels.data());
}

void DeviceTexture::bind(int unit) {
    // The unit is chosen first, because binding, here and in send(), acts on the active one.
    glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(unit));
    if (!texture) send();
    glBindTexture(GL_TEXTURE_2D, texture.get());
    if (filter != sentFilter) sendFilter();
}

// Made at the first request, which also leaves it bound; later calls return the name without
// binding it, so read() binds it itself.
uint32_t DeviceTexture::framebuffer() {
    if (frame) return frame.get();
    if (!texture) bind(0);
    frame = DeviceHandle(DeviceHandle::Kind::Framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, frame.get());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.get(), 0);
    return frame.get();
}

void DeviceTexture::letGo() {
    // Only what came from a file can be fetched again; other pixels would be lost with the
    // texture.
    if (!file.empty()) texture = DeviceHandle();
}

Image DeviceTexture::read() const {
    if (!isTarget && !file.empty()) return readPng(file).value_or(chequered());
    // A target that was sent is read back from the device, as `own` was emptied then. The rest
    // still have their pixels here, or are blank.
    if (!isTarget || !texture) return own.pixels.empty() ? blank(ownWidth, ownHeight) : own;
    glBindFramebuffer(GL_FRAMEBUFFER, const_cast<DeviceTexture*>(this)->framebuffer());
    return readPixels(ownWidth, ownHeight);
}

void DeviceTexture::write(const Image& image) {
    if (image.width != ownWidth || image.height != ownHeight) {
        logError("'{}' has {} x {} pixels and cannot show a picture of {} x {}", ownName, ownWidth, ownHeight,
                 image.width, image.height);
        return;
    }
    if (texture) {
        bind(0);
        const Image rows = turnedOver(image);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, ownWidth, ownHeight, GL_RGBA, GL_UNSIGNED_BYTE, rows.pixels.data());
    }
    ++LookChanges::count;
    // A target on the device needs no second copy. All others keep one, since clearing `file`
    // makes this a picture from memory: letGo() spares it and send() takes `own`.
    if (!isTarget || !texture) own = image;
    file.clear();
}

// Reads whichever framebuffer is bound, so the caller binds it first.
Image readPixels(int width, int height) {
    Image image = blank(width, height);
    glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
    return turnedOver(std::move(image));
}

// An empty answer means success; otherwise it says what was expected, and `value` is null.
std::string_view readField(const FieldText& given, std::shared_ptr<Texture>& value) {
    value = Texture::load(given.text);
    return value ? std::string_view() : "the path of a picture";
}
