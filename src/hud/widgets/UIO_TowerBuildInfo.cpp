/*
 * Builds the panel that describes a tower: its name in a frame, its text, and a pie that shows how
 * its weapon's damage is divided. The pie's mesh is made once in init(), and a weapon later
 * changes only its colours and the icon. The corners and the colours are written by separate
 * functions, which must agree on their order and number.
 */
#include "hud/widgets/UIO_TowerBuildInfo.h"

#include <cmath>
#include <vector>

#include "battle/core/towers/GE_BaseTower.h"
#include "battle/core/weapons/GE_BaseWeapon.h"
#include "framework/screens/RVUIScreenBase.h"
#include "framework/screens/UIO_SlicedPanel.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/MathLib.h"
#include "framework/tools/Palette.h"
#include "frontend/widgets/DamageLook.h"
#include "gamedata/catalogue/BruntkeepAssets.h"

namespace {

constexpr int sliceCount = 20;
constexpr float pieRadius = 26.0f, plateRadius = 19.0f;  // a plate lies on the pie, and the icon on the plate

// A slice ends in a seam that fades out, or the rim would be jagged.
void addDisc(float radius, std::vector<Vec3>& corners, std::vector<uint16_t>& triangles) {
    constexpr float seam = 1.0f;
    const auto at = [](int slice, float distance) {
        // Slice 0 starts at the top and the angle grows to the right, so slice 5 of 20 starts at a
        // quarter turn.
        const float angle = MathLib::R360 * static_cast<float>(slice) / sliceCount;
        return Vec3(std::sin(angle), std::cos(angle), 0.0f) * distance;
    };
    for (int slice = 0; slice < sliceCount; ++slice) {
        // Of a slice's five corners, 0 is the centre, 1 and 2 lie on the rim, and 3 and 4 on the
        // seam's outer edge. The first triangle is the slice, the other two are its seam. The
        // indices count from the present number of corners, so they must be written before the
        // corners are added.
        for (const int corner : {0, 1, 2, 1, 3, 4, 1, 4, 2})
            triangles.push_back(static_cast<uint16_t>(corners.size() + static_cast<size_t>(corner)));
        for (const Vec3& corner : {Vec3(0.0f), at(slice, radius), at(slice + 1, radius), at(slice, radius + seam),
                                   at(slice + 1, radius + seam)})
            corners.push_back(corner);
    }
}

void addSliceColor(const Color& color, std::vector<Color>& colors) {
    const Color clear(color.r, color.g, color.b, 0.0f);
    // One colour for each corner, in the order of addDisc(): centre and rim in full, the outer
    // edge clear. Only the alpha differs, so the seam fades without changing its hue.
    colors.insert(colors.end(), {color, color, color, clear, clear});
}

}  // namespace

void UIO_WPNDMGPie::init() {
    RVBaseObject::init();
    std::vector<Vec3> corners;
    std::vector<uint16_t> triangles;
    // The pie's corners come before the plate's, and setDMGDisplayFromWeapon() has to fill in the
    // colours in the same order.
    for (const float radius : {pieRadius, plateRadius}) addDisc(radius, corners, triangles);
    auto& picture = object().add<MeshRenderer>();
    picture.material = BruntkeepAssets::instance()->mat_fx_colorgeo_NORM;
    picture.mesh = Mesh::create();
    picture.mesh->setVertices(corners);
    picture.mesh->setTriangles(triangles);
    setW(2.0f * pieRadius);
    setH(2.0f * pieRadius);
}

void UIO_WPNDMGPie::setDMGDisplayFromWeapon(const GE_BaseWeapon* weapon) {
    if (!weapon) return;
    const float physical = weapon->physicalDamage, energy = weapon->energyDamage;
    const float all = physical + energy + weapon->fireDamage;
    // Without damage there is nothing to divide, and colours and icon stay as they were.
    if (all <= 0.0f) return;
    const BruntkeepAssets& assets = *BruntkeepAssets::instance();
    std::vector<Color> colors;
    for (int slice = 0; slice < sliceCount; ++slice) {
        // With 30 physical, 10 energy and 10 fire damage, slice 11 stands for 28.75 and is still
        // physical, slice 12 for 31.25 and is energy, and slice 16 for 41.25 and is fire. That
        // makes 12, 4 and 4 slices. A kind with no damage gets none.
        const float damage = (static_cast<float>(slice) + 0.5f) / sliceCount * all;  // in the slice's middle
        addSliceColor(damage < physical            ? assets.color_phys
                      : damage < physical + energy ? assets.color_en
                                                   : assets.color_fire,
                      colors);
    }
    for (int slice = 0; slice < sliceCount; ++slice) addSliceColor(Palette::gcol_deepBlue, colors);
    object().get<MeshRenderer>()->mesh->setColors(colors);

    // The pie can be given another weapon, so the icon of the last one has to go first.
    if (icon) icon->destruct();
    icon = uiScreen()->createSpriteNamed(damageLookOf(weapon).icon);
    icon->object().setParent(&object());
    icon->object().setLocalPosition({0.0f, 0.0f, -1.0f});
    setVisibleChildren(true);
}

void UIO_TowerBuildInfo::settowerInfo(const GE_BaseTower& tower) {
    RVUIScreenBase& screen = *uiScreen();
    auto* frame = screen.createCustomObject<UIO_SlicedPanel>("tower name");
    frame->initObject("gFrameWithThinTitle", tower.buildName, 620.0f, 126.0f, Palette::gcol_btnBlue);
    frame->object().setParent(&object());
    frame->LPZ();
    setW(frame->w());
    setH(frame->h());

    // It may lie on a message, and texts shine through anything else.
    auto* plate = screen.createCustomObject<UIO_SlicedPanel>("plate");
    // It stands out by 7 on each side, and its greater depth puts it behind the frame and the
    // texts.
    plate->initObject("gFrameUnderlay", "", frame->w() + 14.0f, frame->h() + 14.0f, Palette::gcol_deepBlue);
    plate->object().setParent(&object());
    plate->object().setLocalPosition({0.0f, 0.0f, 5.0f});

    // The title takes its room from the top, so the middle of the rest lies half a title lower: at
    // -15 for a title 30 high.
    const float middle = frame->titleBarHeight() * -0.5f;  // of the room below the title
    auto* pie = screen.createCustomObject<UIO_WPNDMGPie>("damage");
    pie->object().setParent(&object());
    pie->object().setLocalPosition({pie->w2() + 12.0f - frame->w2(), middle, -5.0f});
    pie->setDMGDisplayFromWeapon(tower.weapon());

    auto* description = screen.createCustomObject<RVSpriteString>("tower desc.");
    description->vertAlignment = stringVerticalAlignment::center;
    // The 24 are a margin of 12 on either side. In a frame 620 wide the pie ends at -246, so the
    // text starts at -234, is 532 wide and ends at 298, 12 before the edge.
    description->lineWidth = frame->w2() - pie->lBorderRight() - 24.0f;
    description->object().setParent(&object());
    description->object().setLocalPosition({pie->lBorderRight() + 12.0f, middle, -5.0f});
    description->setString(tower.buildDescription, Palette::font_body, Palette::white);
}
