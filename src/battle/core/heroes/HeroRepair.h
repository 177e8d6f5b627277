// A hero's repair gun: with nobody to shoot at, he mends what stands near him. Towers are his job; friends and his own
// land mines are for those who have learned it.
#pragma once

#include <optional>
#include <vector>

#include "engine/math/Math.h"
#include "engine/scene/Ref.h"

class GE_BaseHero;
class GE_BaseUnit;
class GE_LandMine;
class GE_RepairGun;
class RVBaseObject;
struct Color;
struct RVSoundObj;

class HeroRepair {
public:
    explicit HeroRepair(GE_BaseHero& hero) : hero(hero) {}
    void init();  // puts the gun into his left hand
    void destruct();
    void step();
    void addLandMineToList(GE_LandMine& mine);  // that he has laid

    // his pose
    bool isRepairing() const { return repairTarget || mineToCharge; }
    std::optional<Vec3> wayToAim() const;  // none if the gun is there already
    void holdOut(bool isReady);            // ready: he stands as he should, and it works
    void letGo();                          // he runs: that ends it

    // what skills and armour change
    float repairSpeed = 0.001f;  // of a tower, as a share of its health, in each 60-per-second frame
    float _repairRadius = 300.0f;
    float repairGunMedicLevel = 0.0f, repairGunBlackhatLevel = 0.0f, repairGunChainLevel = 0.0f;

private:
    void seekTarget();
    void seekMine();
    void pour();
    void drawBeam(Vec3 goal, const Color& color) const;
    void playSound();
    void shrinkGun();

    GE_BaseHero& hero;
    Ref<GE_RepairGun> gun;
    RVSoundObj* sound = nullptr;
    Ref<GE_BaseUnit> repairTarget;
    Ref<GE_LandMine> mineToCharge;
    std::vector<Ref<GE_LandMine>> landMines;
    bool beamIsOn = false, soundIsOn = false;
    float sinceSearch = 0.0f;  // seconds
};
