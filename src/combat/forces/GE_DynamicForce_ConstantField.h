// A dome that acts in every frame on the units inside it: it hides friends or foes, disturbs enemies, or burns them.
//
// Fields come from the map's pools (BattleField::spawnConstantFieldAtLocation). Whoever takes one sets its time.
#pragma once

#include "battle/core/units/UnitList.h"
#include "battle/field/BattleField.h"

class GE_DynamicForce_ConstantField : public RVBaseObject {
public:
    static constexpr int stepOrder = 1;  // after the units: a cloak that has just run out is renewed before it shows

    void init() override;
    void refresh() override;
    void onStep() override;

    void updateNearbyUnits();  // at once, after it was placed or its kind was changed
    float radius() const { return _radius; }
    void setRadius(float radius) { _radius = radius; }

    ENUM_FieldType fieldType{};
    Ref<GE_BaseUnit> carrier;  // it moves with him; none: it stays
    float lifeSpan = 30.0f;    // seconds left until it fades
    int fieldRank = 1;         // of a quantum field: how much it burns

private:
    void applyUnitEffect(GE_BaseUnit& unit) const;
    void stepLife();  // may be the end of it
    void doFX();
    void uncover();
    bool isWithin(const GE_BaseUnit& unit, float squaredShare) const;  // of its radius
    MeshRenderer* dome() const;

    static constexpr float usualRadius = 310.0f;
    float _radius = usualRadius;
    UnitList _nearbyUnits;          // who may be inside before it looks again
    float nearTargetsTimer = 1.0f;  // seconds since it looked
    float _exitVal = 0.0f;          // how much of the dome is seen, from the ground up
    float _fieldScale = 0.1f;
    std::vector<Color> _originalColors, colors;
    std::vector<Vec2> _originalUVs, uvs;
};
