#include "hud/widgets/UIO_BaseSelectableHUDElement.h"

#include "framework/sprites/RVMeshUtil.h"

void UIO_BaseSelectableHUDElement::setColor(const Color& color) {
    if (color == _currentColor) return;
    _currentColor = color;
    for (const Ref<MeshRenderer>& part : colorSwapMeshFilters)
        if (part) RVMeshUtil::setMeshColor(*part, color);
}
