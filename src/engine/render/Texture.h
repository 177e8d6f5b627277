// A picture that materials show, or into which cameras draw. Shared: it goes when nobody holds it any more.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/render/Image.h"

struct FieldText;

enum class TextureFilter { Point, Bilinear };

class Texture {
public:
    // A picture among the resources, by path without ending; the same path gives the same texture while somebody holds
    // it. None if there is no such picture: callers have their own message for that. Returns at once with the size
    // known; the pixels are read meanwhile, and there when it is first drawn.
    static std::shared_ptr<Texture> load(std::string_view path);
    static std::shared_ptr<Texture> fromImage(std::string name, Image image);
    static std::shared_ptr<Texture> standIn();  // a loud chequered one for what is missing
    // A target to draw into; transparent black at first, and never cleared by itself.
    static std::shared_ptr<Texture> target(std::string name, int width, int height);

    virtual ~Texture() = default;

    const std::string& name() const { return ownName; }
    void rename(std::string name) { ownName = std::move(name); }
    int width() const { return ownWidth; }
    int height() const { return ownHeight; }
    void setFilter(TextureFilter filter);

    // What a target shows now, and putting it back: a phone may lose a target's content in the background.
    virtual Image read() const = 0;
    virtual void write(const Image& image) = 0;

protected:
    std::string ownName;
    int ownWidth = 0, ownHeight = 0;
    TextureFilter filter = TextureFilter::Bilinear;
};

std::string_view readField(const FieldText& given, std::shared_ptr<Texture>& value);  // by path
