// The seven hero classes, and what each can do that no other can.
#pragma once

#include "battle/core/heroes/GE_BaseHero.h"

// Loud and simple.
class GE_Hero_Assault : public GE_BaseHero {
public:
    void init() override;
    void createShadow() override;
    void triggerUsePowerSound(const GE_BaseActiveAbility& ability) override;
};

// Aims where a moving target will be.
class GE_Hero_Bombardier : public GE_BaseHero {
public:
    void init() override;
    void onStep() override;
    void initEquipment() override;
    void createShadow() override;
    void triggerUsePowerSound(const GE_BaseActiveAbility& ability) override;

private:
    Ref<GE_BaseUnit> tracked;  // his target, as he saw it last
    Vec3 lastTargetPlace;
};

class GE_Hero_Engineer : public GE_BaseHero {
public:
    void init() override;
    void initEquipment() override;
    void createShadow() override;
    void triggerUsePowerSound(const GE_BaseActiveAbility& ability) override;
};

// Shows with a red line at whom she aims.
class GE_Hero_Recon : public GE_BaseHero {
public:
    void init() override;
    void onStep() override;
    void triggerUsePowerSound(const GE_BaseActiveAbility& ability) override;

private:
    float laserStrength = 0.0f;  // 0 to 1
};

// Flies, and shoots at whoever threatens the HQ or a friend, however far away.
class GE_Hero_Rocketeer : public GE_BaseHero {
public:
    void init() override;
    void onStep() override;
    void fields(Fields& f) override;
    void createShadow() override;
    void triggerUsePowerSound(const GE_BaseActiveAbility& ability) override;

    void setMovementDisplay() override;
    bool useJetpack(Vec3 location) override;
    void resolvePathToLocation(Vec3 location) override;
    bool walks() const override { return !usesJetpack; }
    bool isValidAggressionTarget() const override { return !usesJetpack && !isDying(); }
    void findAggressionTarget() override;
    bool doHomingWeaponSubCheck() const override;

private:
    bool isWorthARocket(GE_BaseUnit& target) const;
    void fly();

    Ref<SceneObject> particleContainer;  // the flame
    bool usesJetpack = false;
    float height = 0.0f, climb = 0.0f;  // of his body; a frame
    float wholeWaySquared = 1.0f;
};

class GE_Hero_Saboteur : public GE_BaseHero {
public:
    void init() override;
    void initEquipment() override;
    void setAttackDisplay(bool rewind) override;
    void triggerUsePowerSound(const GE_BaseActiveAbility& ability) override;
};

// Grows three tentacles when he drinks the wrong thing.
class GE_Hero_Scientist : public GE_BaseHero {
public:
    void init() override;
    void destruct() override;
    void onStep() override;
    void fields(Fields& f) override;
    void triggerUsePowerSound(const GE_BaseActiveAbility& ability) override;

    void badPotionTransform(float seconds) override;

private:
    void transform();
    void dropTentacles();

    Ref<SceneObject> head;
    std::vector<Ref<RVBaseObject>> tentacles;
    bool isTransformed = false, isTransforming = false;
    float secondsLeft = 0.0f;
    float growth = 0.0f;  // of the tentacles, 0 to 1
};
