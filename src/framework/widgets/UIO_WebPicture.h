// A picture from the net: a PNG or JPEG file, read in the background. Until it is there, and if it is broken, a calm
// ground stands in its place.
//
//     auto* banner = createCustomObject<UIO_WebPicture>("banner");
//     banner->build({400.0f, 220.0f}, PictureFit::Width);
//     banner->onShown = [this] { page->arrange(); };  // it may be higher now
//     banner->showFile(content);
//
// While nobody sees it, it takes no more memory than the file does.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "engine/render/Image.h"
#include "framework/sprites/RVBaseObject.h"

enum class PictureFit {
    Inside,   // all of it, within the room
    Filling,  // the room is full, and what is too much is cut off
    Width     // as wide as the room and as high as it must be: the widget's height follows
};

class UIO_WebPicture : public RVBaseObject {
public:
    void build(Vec2 room, PictureFit fit = PictureFit::Inside);  // in units; its place is the middle
    void showFile(std::shared_ptr<const std::string> content);   // none: the ground again

    std::function<void()> onShown;   // it is there, and the size is final
    std::function<void()> onFailed;  // it is no picture
    bool isShown() const { return bool(picture); }
    bool isBeingDrawn() const { return reading.isRunning(); }

    void setVisible(bool visible) override;
    void onEnable() override;
    void onDisable() override;
    void onStep() override;

private:
    void read();
    Routine readInBackground();
    void show(Image image);
    void letGo();
    void setHeight(float height);

    Vec2 room{100.0f};
    PictureFit fit = PictureFit::Inside;
    std::shared_ptr<const std::string> file;
    bool isBroken = false;
    float readScale = 0.0f;  // pixels a unit, as it was read
    Ref<RVBaseObject> ground;
    Ref<MeshRenderer> picture;
    RoutineRef reading;
};
