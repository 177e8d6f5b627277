/*
 * Gives a scene object its picture, size, frame animation and press effect, and ends it or returns
 * it to its pool. The picture is a quad in the MeshRenderer, cut from sprite data or a font
 * letter; the swap methods change quad and material together and then take the size from the
 * renderer's bounds. Animation runs from onStep through setCurrentFrame to updateSpriteFrame,
 * which rewrites the quad from the stored sprite data. A renderer has to be there before a picture
 * can be swapped, either made by one of the create methods or found on the object.
 */
#include "framework/sprites/RVBaseObject.h"

#include <algorithm>
#include <cmath>

#include "engine/log/Log.h"
#include "engine/scene/Fields.h"
#include "engine/time/Time.h"
#include "framework/sprites/RVAtlasLoader.h"
#include "framework/sprites/RVBitmapFontLoader.h"
#include "framework/sprites/RVDynamicMesh.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/sprites/RVObjectPool.h"
#include "framework/tools/RVTime.h"

void RVBaseObject::fields(Fields& f) {
    f("autoDestruct", autoDestruct);
    f("loopAnimation", loopAnimation);
    f("baseScale", baseScale);
}

// A pooled object may come back with its animation half played, so it starts again at the first
// frame.
void RVBaseObject::refresh() { setCurrentFrame(0); }

std::string RVBaseObject::describe() const { return object().name(); }

// A pooled object goes back whole, with its children untouched. Otherwise the children's own
// destruct() runs before the object is destroyed, so that a pooled child is handed to its pool
// instead of ending with its parent.
void RVBaseObject::destruct() {
    if (isMemberOfObjectPool()) {
        _objectPool->deactivateObject(this);
        return;
    }
    if (!isAlive()) {
        logError("## ERROR: caught double destruct on: {}", describe());
        return;
    }
    for (const SceneObject* child : object().children())
        for (RVBaseObject* drawn : child->getAll<RVBaseObject>()) drawn->destruct();
    object().destroy();
}

void RVBaseObject::setObjectPool(RVObjectPool* pool) { _objectPool = pool; }
bool RVBaseObject::isMemberOfObjectPool() const { return bool(_objectPool); }

// A position is set as a whole, so each of these setters reads the two other coordinates back
// first.
void RVBaseObject::setX(float value) { object().setPosition({value, y(), z()}); }
void RVBaseObject::setY(float value) { object().setPosition({x(), value, z()}); }
void RVBaseObject::setZ(float value) { object().setPosition({x(), y(), value}); }
void RVBaseObject::setLx(float value) { object().setLocalPosition({value, ly(), lz()}); }
void RVBaseObject::setLy(float value) { object().setLocalPosition({lx(), value, lz()}); }
void RVBaseObject::setLz(float value) { object().setLocalPosition({lx(), ly(), value}); }

float RVBaseObject::w() const { return _w * object().localScale().x; }
float RVBaseObject::h() const { return _h * object().localScale().y; }
// With a scale of 2, setW(10) stores 20 and w() then gives 40; only at scale 1 does w() return
// what was set.
void RVBaseObject::setW(float value) { _w = value * object().localScale().x; }
void RVBaseObject::setH(float value) { _h = value * object().localScale().y; }

void RVBaseObject::setVisible(bool visible) {
    // The flag starts as true, so a first setVisible(true) touches neither picture nor touch box.
    if (visible == _isRenderEnabled) return;
    _isRenderEnabled = visible;
    if (MeshRenderer* renderer = object().get<MeshRenderer>()) renderer->setEnabled(visible);
    if (BoxCollider* collider = object().get<BoxCollider>()) collider->setEnabled(visible);
}

// Works on the renderers alone and leaves _isRenderEnabled as it is, so visible() does not tell of
// it.
void RVBaseObject::setVisibleChildren(bool visible) {
    for (MeshRenderer* renderer : object().getAllBelow<MeshRenderer>()) renderer->setEnabled(visible);
}

// Needs _spriteMesh to be set, which each caller sees to first. The triangles are the same for
// every quad and are written only when the mesh holds a different number of them.
void RVBaseObject::showQuad(const RVSpriteData& sprite, int frame) {
    if (!_spriteMesh->mesh) _spriteMesh->mesh = Mesh::create();
    Mesh& mesh = RVMeshUtil::ownMesh(*_spriteMesh);
    mesh.setVertices(sprite.getVertices(frame));
    mesh.setUVs(sprite.getUVs(frame));
    if (mesh.triangles().size() != quadTriangles.size()) mesh.setTriangles(quadTriangles);
}

// The one it was made with, or else the one that its template gave it.
bool RVBaseObject::hasPicture() {
    // While no renderer is found, each call looks again, so one that is added later is still
    // picked up.
    if (!_spriteMesh) _spriteMesh = object().get<MeshRenderer>();
    return bool(_spriteMesh);
}

void RVBaseObject::takeSizeFromPicture() {
    const MeshRenderer* renderer = object().get<MeshRenderer>();
    if (!renderer) return;
    const Vec3 size = renderer->bounds().size();
    setW(size.x);
    setH(size.y);
}

void RVBaseObject::createSpriteData(std::shared_ptr<const RVSpriteData> sprite) {
    // Without a sprite not even a renderer is added, and the object stays without a picture.
    if (!sprite) return;
    _spriteMesh = object().add<MeshRenderer>();
    swapSpriteData(std::move(sprite));
}

void RVBaseObject::swapSpriteData(std::shared_ptr<const RVSpriteData> sprite) {
    if (!hasPicture()) {
        logError("swapSpriteData failed - no MeshFilter (:{})", describe());
        return;
    }
    // An unknown name arrives here as null from swapSpriteDataByName, and the old picture stays.
    if (!sprite) return;
    showQuad(*sprite, 0);
    _spriteMesh->material = RVAtlasLoader::getAtlasMaterialNamed(sprite->atlasTexName);
    // The bounds are those of the new quad, so this has to follow showQuad.
    takeSizeFromPicture();
    _totalFrames = static_cast<float>(sprite->totalFrames);
    _currentFrame = std::min(_currentFrame, sprite->totalFrames - 1);
    // Moved last, because the lines above still read from it.
    _spriteData = std::move(sprite);
}

void RVBaseObject::swapSpriteDataByName(std::string_view name) { swapSpriteData(RVAtlasLoader::getSpriteNamed(name)); }

void RVBaseObject::swapFontCharacterByKeycode(int keyCode, std::string_view font) {
    if (!hasPicture()) {
        logError("swapFontCharacterByKeycode failed - no MeshFilter (:{})", describe());
        return;
    }
    const auto glyph = RVBitmapFontLoader::getSpriteForKeycode(keyCode, font);
    if (!glyph) return;
    showQuad(*glyph, 0);
    _spriteMesh->material = RVBitmapFontLoader::getAtlasMaterialNamed(glyph->atlasTexName);
    takeSizeFromPicture();
    // Without sprite data updateSpriteFrame draws nothing over the letter, and a frame count of 1
    // makes onStep return at once.
    _spriteData = nullptr;
    _totalFrames = 1.0f;
}

// Both renderers then share one mesh. Material, size and sprite data of this object stay as they
// were.
void RVBaseObject::swapMeshByRef(const MeshRenderer* other) {
    if (hasPicture() && other)
        _spriteMesh->mesh = other->mesh;
    else
        logError("swapMeshByRef failed, object has no MeshFilter: {}", describe());
}

void RVBaseObject::createDynamicMesh(std::shared_ptr<Material> material, int) {
    _spriteMesh = object().add<MeshRenderer>();
    _spriteMesh->material = std::move(material);
    object().add<RVDynamicMesh>().init(*_spriteMesh);
}

RVDynamicMesh* RVBaseObject::getDynamicMeshObj() const {
    RVDynamicMesh* mesh = object().get<RVDynamicMesh>();
    if (!mesh) logError("no RVDynamicMesh exists");
    return mesh;
}

// Shows what is drawn into the target texture on a quad of the sprite's shape. The sprite must not
// be null. If the shader is missing, the quad is there but gets no material.
void RVBaseObject::initFromRTInstance(std::shared_ptr<const RVSpriteData> sprite, std::shared_ptr<Texture> target,
                                      std::string_view shader) {
    _spriteMesh = object().add<MeshRenderer>();
    showQuad(*sprite, 0);
    if (Material::shaderExists(shader)) {
        _spriteMesh->material = Material::create("rtt" + target->name(), shader);
        _spriteMesh->material->setTexture("_MainTex", std::move(target));
    } else {
        logError("RVBaseObject > initFromRTInstance - can't find shader: {}", shader);
    }
    takeSizeFromPicture();
    _spriteData = std::move(sprite);
}

void RVBaseObject::setFramerate(float framesPerStep) {
    _frameRate = framesPerStep;
    // A rate of 0 does not switch stepping off; onStep then simply returns early.
    if (framesPerStep != 0.0f) setStepping(true);
}

// Adds the rate to _subFrame and shows its whole part. At rate 0.5 and deltaP 1, a picture of four
// frames changes every second step and reaches the end at 4.0. It then ends itself, starts again
// at 0 or is held at 3.0, the last frame.
void RVBaseObject::onStep() {
    if (_frameRate == 0.0f || _totalFrames <= 1.0f) return;
    _subFrame += _frameRate * RVTime::deltaP;
    if (_subFrame >= _totalFrames) {
        if (autoDestruct) {
            destruct();
            // The object may be destroyed or back in its pool by now, so nothing of it may be
            // touched.
            return;
        }
        _subFrame = loopAnimation ? 0.0f : _totalFrames - 1.0f;
    }
    const int frame = static_cast<int>(std::floor(_subFrame));
    if (frame != _currentFrame) setCurrentFrame(frame);
}

// Any number is accepted: with four frames, -1 gives 0 and 9 gives 3. The fraction in _subFrame is
// dropped even when the frame stays the same, so the frame's time starts anew.
void RVBaseObject::setCurrentFrame(int frame) {
    frame = std::clamp(frame, 0, std::max(static_cast<int>(_totalFrames) - 1, 0));
    const bool changed = frame != _currentFrame;
    _currentFrame = frame;
    _subFrame = static_cast<float>(frame);
    if (changed) updateSpriteFrame();
}

void RVBaseObject::updateSpriteFrame() {
    if (_spriteData && _spriteMesh) showQuad(*_spriteData, _currentFrame);
}

void RVBaseObject::ScaleBtn(float maxScale, float speed) {
    // A press during a running effect is ignored, so two routines never set the scale against each
    // other.
    if (!pressEffect.isRunning()) pressEffect = startRoutine(*this, ScaleBtnAsync(maxScale, speed));
}

void RVBaseObject::ScaleToBase() {
    // Stopped first, or the routine would scale the object up again on its next frame.
    pressEffect.stop();
    object().setLocalScale(baseScale);
}

// Grows evenly from baseScale: with maxScale 1.2, half way gives 1.1 times the base. It takes 1 /
// speed seconds of unscaled time, so speed must be above 0 for the loop to end.
Routine RVBaseObject::ScaleBtnAsync(float maxScale, float speed) {
    for (float share = 0.0f; share < 1.0f; share += Time::unscaledDelta() * speed) {
        object().setLocalScale(baseScale * (1.0f + (maxScale - 1.0f) * share));
        co_await nextFrame();
    }
    // The loop leaves before share 1 is shown, so the exact end value is set here.
    object().setLocalScale(baseScale * maxScale);
}
