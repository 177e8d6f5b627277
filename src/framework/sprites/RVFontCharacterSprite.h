// One letter of a text, as an object of its own.
#pragma once

#include "framework/sprites/RVBaseObject.h"
#include "framework/sprites/RVBitmapFontLoader.h"

class RVFontCharacterSprite : public RVBaseObject {
public:
    void createSpriteData(std::shared_ptr<const RVSpriteData> sprite) override;  // again for another letter
    const RVBitmapFontCharacter* charData() const { return _charData.get(); }  // none if it was given no letter

    void setColor(const Color& color);

private:
    std::shared_ptr<const RVBitmapFontCharacter> _charData;
};
