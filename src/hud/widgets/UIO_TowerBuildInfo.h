// What a tower is good for, before it is built: its name, a few words, and how its damage divides.
#pragma once

#include "framework/sprites/RVBaseObject.h"

class GE_BaseTower;
class GE_BaseWeapon;

// A pie of the three kinds of damage, and the icon of the rarest.
class UIO_WPNDMGPie : public RVBaseObject {
public:
    void init() override;
    void setDMGDisplayFromWeapon(const GE_BaseWeapon* weapon);  // none, or a harmless one, changes nothing
    void hide() { setVisibleChildren(false); }

private:
    Ref<RVBaseObject> icon;
};

class UIO_TowerBuildInfo : public RVBaseObject {
public:
    void settowerInfo(const GE_BaseTower& tower);  // once
};
