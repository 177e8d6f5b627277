// Frames, bars and dividers of any size, cut from small sprites whose edges keep their size.
//
//     auto* frame = createCustomObject<UIO_SlicedPanel>("options");
//     frame->initObject("gFrameWithTitle", "OPTIONS", 500, 400, Palette::gcol_btnBlue);
#pragma once

#include <string_view>
#include <vector>

#include "framework/screens/RVSpriteString.h"

// All nine ninths of the sprite: the corners keep their size, the edges stretch one way and the middle both ways.
class UIO_SlicedPanel : public RVBaseObject {
public:
    // Once, on an object that a screen created. The frame and its title take the colour.
    void initObject(std::string_view sprite, std::string_view title, float width, float height, const Color& color,
                    float titleOffsetX = 0.0f, float titleOffsetY = 0.0f, std::string_view customTitleFont = "");

    void CreateTitle(std::string_view title, const Color& color, float titleOffsetX = 0.0f, float titleOffsetY = 0.0f,
                     std::string_view customTitleFont = "");
    void centerTextHorizontally();
    void centerTextVertically();
    void setColor(const Color& color);  // of the frame, not of its title

    RVSpriteString* objTitle() const { return _objTitle.get(); }  // none without a title
    float titleBarHeight() const { return _titleBarHeight; }      // content starts below it
    void setTitleBarHeight(float height) { _titleBarHeight = height; }

protected:
    virtual void BuildMesh();

    // The sprite becomes a grid of cells between these lines.
    struct GridLine {
        float place;  // from the frame's left or upper edge
        float share;  // of the sprite that lies before it
    };
    static std::vector<GridLine> thirds(float size, float spriteSize);  // the outer two keep their size
    void showGrid(const std::vector<GridLine>& columns, const std::vector<GridLine>& rows);

    void createPanel(std::string_view sprite);

    Ref<RVBaseObject> _panel;   // shows the sprite
    float _titleHeight = 0.0f;  // from the upper edge down to the title

private:
    Ref<RVSpriteString> _objTitle;
    float _titleBarHeight = 0.0f;
};

// Three thirds side by side, as high as the sprite: the ends keep their size.
class UIO_StretchedPanel : public UIO_SlicedPanel {
public:
    void initObject(std::string_view sprite, std::string_view title, float width, const Color& color,
                    float titleOffsetX = 0.0f, float titleOffsetY = 0.0f, std::string_view customTitleFont = "");

protected:
    void BuildMesh() override;
};

// The corners keep their size, and the sprite's middle third repeats between them, every second time mirrored.
class UIO_TiledPanel : public UIO_SlicedPanel {
protected:
    void BuildMesh() override;
};
