// A texture with its pixels, in memory or on the graphics device.
#pragma once

#include <future>
#include <optional>

#include "engine/render/DeviceHandle.h"
#include "engine/render/Texture.h"

class DeviceTexture final : public Texture {
public:
    DeviceTexture(std::string name, std::filesystem::path file, const Image& size);
    DeviceTexture(std::string name, Image image);
    DeviceTexture(std::string name, int width, int height);  // a target
    ~DeviceTexture() override;

    void letGo();  // of pixels that came from a file; they are read again when somebody draws it
    Image read() const override;
    void write(const Image& image) override;

    // With a device only.
    void bind(int unit);
    uint32_t framebuffer();      // to draw into it
    static void sendFinished();  // a picture that was read in the meantime, one a frame

private:
    void startReading();
    void send();  // to the device
    void sendPixels(const Image& image);
    void sendFilter();

    std::filesystem::path file;  // it can be read again from here
    std::future<std::optional<Image>> reading;
    Image own;  // of textures without a file; of targets only while there is no device
    bool isTarget = false;
    DeviceHandle texture, frame;
    TextureFilter sentFilter{};
};

Image readPixels(int width, int height);  // of the framebuffer that is bound now
