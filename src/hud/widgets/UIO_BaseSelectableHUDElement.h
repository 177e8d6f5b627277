// A part of the HUD that the player selects or holds, and whose colour tells how it stands.
#pragma once

#include <vector>

#include "framework/sprites/RVBaseObject.h"

class UIO_BaseSelectableHUDElement : public RVBaseObject {
public:
    void setSelected();
    void setDeselected();
    void setDownState();  // looks pressed, and is as selected as before
    bool isSelected() const { return _isSelected; }
    bool isCurrentlyDown = false;   // a finger holds it
    void setEnabled(bool enabled);  // whether it can be touched

    float w() const override;
    float h() const override;
    BoxCollider* addCustomBoxCollider() override;
    void fields(Fields& f) override;

protected:
    virtual void setColor(const Color& color);  // of its coloured parts; costs nothing while it stays the same
    std::vector<Ref<MeshRenderer>> colorSwapMeshFilters;  // those parts
    Color selectedColor, deselectedColor, downColor;

private:
    Ref<SceneObject> hitBoxParent;  // is touched in its place
    Ref<MeshRenderer> boundsObj;    // gives it its size
    Color _currentColor{0.0f, 0.0f, 0.0f, 0.0f};
    bool _isSelected = false;
};

// All that it is stands in its template.
class UIO_HQButton : public UIO_BaseSelectableHUDElement {};
