/*
 * Ties an object to one letter of a font: its name, material, size and the quad it shares with
 * equal letters. Recolouring switches to the letter's shared quad of that colour.
 */
#include "framework/sprites/RVFontCharacterSprite.h"

#include "engine/log/Log.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/Utf8.h"

void RVFontCharacterSprite::createSpriteData(std::shared_ptr<const RVSpriteData> sprite) {
    if (!sprite) return;
    if (!sprite->isBitmapFontCharacter) {
        logError(
            "RVFontCharacter > createSpriteData failed to link a font character - inSprite is not "
            "RVBitmapFontCharacter");
        return;
    }
    // The cast shares ownership and must come before the move, which empties the argument.
    _charData = std::static_pointer_cast<const RVBitmapFontCharacter>(sprite);
    _spriteData = std::move(sprite);
    object().rename("fontCharacter_" + toUtf8(_charData->keyCode));
    if (!_spriteMesh) _spriteMesh = object().add<MeshRenderer>();
    // Another letter starts in the default colour, so a colour set earlier has to be set again.
    _spriteMesh->mesh = _charData->quadIn({});
    _spriteMesh->material = RVBitmapFontLoader::getAtlasMaterialNamed(_charData->atlasTexName);
    const Vec3 size = _spriteMesh->mesh->bounds().size();
    setW(size.x);
    setH(size.y);
}

void RVFontCharacterSprite::setColor(const Color& color) {
    if (!_spriteMesh) return;
    if (_spriteData)
        _spriteMesh->mesh = _charData->quadIn(color);
    else
        RVMeshUtil::setMeshColor(*_spriteMesh, color);  // it shows another letter since
}
