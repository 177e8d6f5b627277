// The component at the root of nearly every drawn thing: sprites, letters, buttons, units, projectiles, effects.
//
// Objects are made by the factories of a root system, subsystem or screen, which set the links, build the sprite and
// call init() last. destruct() ends an object and the drawn objects below it, or hands it back to its pool.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "engine/physics/BoxCollider.h"
#include "engine/render/MeshRenderer.h"
#include "engine/routines/Routine.h"
#include "engine/scene/SceneObject.h"

class RVCoreSystem;
class RVDynamicMesh;
class RVObjectPool;
class RVSpriteData;
class RVSubSystem;
class RVUIScreenBase;

class RVBaseObject : public Component {
public:
    using OptionalStep = void (RVBaseObject::*)();  // only animated pictures step

    // life
    virtual void init() {}   // the last step of creation
    virtual void refresh();  // its pool hands it out
    virtual void destruct();

    // links
    void setParentSystem(Ref<RVCoreSystem> system) { _parentSystem = system; }
    void setSubSystem(Ref<RVSubSystem> system) { _subSystem = system; }
    void setUIScreen(Ref<RVUIScreenBase> screen) { _uiScreen = screen; }
    void setObjectPool(RVObjectPool* pool);  // which takes it back when it is destructed
    bool isMemberOfObjectPool() const;
    RVCoreSystem* parentSystem() const { return _parentSystem.get(); }
    RVSubSystem* subSystem() const { return _subSystem.get(); }
    RVUIScreenBase* uiScreen() const { return _uiScreen.get(); }
    SceneObject& transform() const { return object(); }

    // place: in the world, and within the parent
    float x() const { return object().position().x; }
    float y() const { return object().position().y; }
    float z() const { return object().position().z; }
    void setX(float value);
    void setY(float value);
    void setZ(float value);
    float lx() const { return object().localPosition().x; }
    float ly() const { return object().localPosition().y; }
    float lz() const { return object().localPosition().z; }
    void setLx(float value);
    void setLy(float value);
    void setLz(float value);
    void LPZ() { object().setLocalPosition({}); }

    // size: the base size times the own scale. Setting multiplies by the scale as well, so set sizes while it is 1.
    virtual float w() const;
    virtual float h() const;
    virtual void setW(float value);
    virtual void setH(float value);
    virtual float w2() const { return w() * 0.5f; }
    virtual float h2() const { return h() * 0.5f; }
    virtual float baseW() const { return _w; }
    virtual float baseH() const { return _h; }

    // borders: in the world, and (l...) within the parent
    virtual float borderLeft() const { return x() - w2(); }
    virtual float lBorderLeft() const { return lx() - w2(); }
    virtual float borderRight() const { return x() + w2(); }
    virtual float lBorderRight() const { return lx() + w2(); }
    virtual float borderTop() const { return y() + h2(); }
    virtual float lBorderTop() const { return ly() + h2(); }
    virtual float borderBottom() const { return y() - h2(); }
    virtual float lBorderBottom() const { return ly() - h2(); }

    // visibility
    virtual bool visible() const { return _isRenderEnabled; }
    virtual void setVisible(bool visible);  // the own picture and touch box
    void setVisibleChildren(bool visible);  // every picture on the object and below

    // picture
    virtual void createSpriteData(std::shared_ptr<const RVSpriteData> sprite);
    void swapSpriteData(std::shared_ptr<const RVSpriteData> sprite);
    void swapSpriteDataByName(std::string_view name);
    void swapFontCharacterByKeycode(int keyCode, std::string_view font);
    void swapMeshByRef(const MeshRenderer* other);
    void createDynamicMesh(std::shared_ptr<Material> material, int mode);
    void initFromRTInstance(std::shared_ptr<const RVSpriteData> sprite, std::shared_ptr<Texture> target,
                            std::string_view shader);
    virtual BoxCollider* addCustomBoxCollider() { return nullptr; }  // for widgets with a touch box of their own shape
    const RVSpriteData* spriteData() const { return _spriteData.get(); }
    MeshRenderer* meshRenderer() const { return _spriteMesh.get(); }
    RVDynamicMesh* getDynamicMeshObj() const;

    // frames
    float framerate() const { return _frameRate; }
    void setFramerate(float framesPerStep);  // per 60-per-second frame; 0 stands still
    void setCurrentFrame(int frame);
    int currentFrame() const { return _currentFrame; }
    float totalFrames() const { return _totalFrames; }
    void updateSpriteFrame();
    bool autoDestruct = false;  // ends with its animation
    bool loopAnimation = false;

    // press effect of buttons
    void ScaleBtn(float maxScale, float speed);
    void ScaleToBase();
    Vec3 baseScale{1.0f};

    std::string describe() const;  // for messages

    void onStep() override;
    void fields(Fields& f) override;

protected:
    Ref<MeshRenderer> _spriteMesh;
    std::shared_ptr<const RVSpriteData> _spriteData;
    float _w = 1.0f, _h = 1.0f;

private:
    friend class RVCoreSystem;

    bool hasPicture();
    void showQuad(const RVSpriteData& sprite, int frame);
    void takeSizeFromPicture();
    Routine ScaleBtnAsync(float maxScale, float speed);

    Ref<RVCoreSystem> _parentSystem;
    Ref<RVSubSystem> _subSystem;
    Ref<RVUIScreenBase> _uiScreen;
    Ref<RVObjectPool> _objectPool;
    float _subFrame = 0.0f, _totalFrames = 1.0f, _frameRate = 0.0f;
    int _currentFrame = 0;
    bool _isRenderEnabled = true;
    RoutineRef pressEffect;
};
