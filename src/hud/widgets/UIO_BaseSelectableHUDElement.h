// A part of the HUD that the player selects or holds, and whose colour tells how it stands.
#pragma once

#include <vector>

#include "framework/sprites/RVBaseObject.h"

class UIO_BaseSelectableHUDElement : public RVBaseObject {
public:
    void setSelected() { _isSelected = true; }
    void setDeselected() { _isSelected = false; }
    bool isSelected() const { return _isSelected; }
    bool isCurrentlyDown = false;  // a finger holds it

protected:
    void setColor(const Color& color);  // of its coloured parts; costs nothing while it stays the same
    std::vector<Ref<MeshRenderer>> colorSwapMeshFilters;  // those parts

private:
    Color _currentColor{0.0f, 0.0f, 0.0f, 0.0f};
    bool _isSelected = false;
};
