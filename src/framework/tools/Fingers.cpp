/*
 * Draws the line between tap and drag at 2.5 millimetres, 25 pixels at 254 dots per inch.
 */
#include "framework/tools/Fingers.h"

#include "framework/tools/RVDeviceData.h"

bool isDrag(const Touch& touch) { return touch.strayed > tapRadius(); }

float tapRadius() {
    constexpr float millimetres = 2.5f, inch = 25.4f;
    return millimetres / inch * RVDeviceData::dpi();
}
