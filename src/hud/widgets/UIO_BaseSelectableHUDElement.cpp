/*
 * Remembers whether the element is selected and gives its coloured meshes the colour that fits.
 * The state setters all go through the virtual setColor(), so a derived class can replace the
 * colouring and keep the selection flag. Size and touch box come from objects named in the
 * template's fields, where those are set.
 */
#include "hud/widgets/UIO_BaseSelectableHUDElement.h"

#include "engine/scene/Fields.h"
#include "framework/sprites/RVMeshUtil.h"

void UIO_BaseSelectableHUDElement::setSelected() {
    _isSelected = true;
    setColor(selectedColor);
}

void UIO_BaseSelectableHUDElement::setDeselected() {
    _isSelected = false;
    setColor(deselectedColor);
}

void UIO_BaseSelectableHUDElement::setDownState() { setColor(downColor); }

void UIO_BaseSelectableHUDElement::setColor(const Color& color) {
    // This makes it cheap to set the state on every step. A mesh that joins the list later gets
    // its colour only when the colour next changes.
    if (color == _currentColor) return;
    _currentColor = color;
    for (const Ref<MeshRenderer>& part : colorSwapMeshFilters)
        if (part) RVMeshUtil::setMeshColor(*part, color);
}

void UIO_BaseSelectableHUDElement::setEnabled(bool enabled) {
    for (BoxCollider* box : object().getAllBelow<BoxCollider>()) box->setEnabled(enabled);
}

float UIO_BaseSelectableHUDElement::w() const { return boundsObj ? boundsObj->bounds().size().x : RVBaseObject::w(); }
float UIO_BaseSelectableHUDElement::h() const { return boundsObj ? boundsObj->bounds().size().y : RVBaseObject::h(); }

BoxCollider* UIO_BaseSelectableHUDElement::addCustomBoxCollider() {
    // Without a parent for the box there is none, so callers must expect null.
    if (!hitBoxParent) return nullptr;
    BoxCollider& box = hitBoxParent->add<BoxCollider>();
    box.setSize({w(), h(), 1.0f});
    return &box;
}

void UIO_BaseSelectableHUDElement::fields(Fields& f) {
    RVBaseObject::fields(f);
    f("colorSwapMeshFilters", colorSwapMeshFilters);
    f("hitBoxParent", hitBoxParent);
    f("boundsObj", boundsObj);
    f("selectedColor", selectedColor);
    f("deselectedColor", deselectedColor);
    f("downColor", downColor);
}
