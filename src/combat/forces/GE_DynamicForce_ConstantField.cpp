/*
 * Runs a dome that affects the units inside it in each frame. About once a second it gathers
 * candidates from a somewhat wider circle, and in between it tests just those against the true
 * radius. The same step scrolls the texture, uncovers the dome and counts down its life. Original
 * colors and texture coordinates are kept from init on, so the look can be worked out afresh and a
 * reused field can start over.
 */
#include "combat/forces/GE_DynamicForce_ConstantField.h"

#include <algorithm>
#include <cmath>

#include "battle/core/heroes/GE_BaseHero.h"
#include "battle/core/managers/GE_SubSys_UnitManager.h"
#include "framework/sprites/RVMeshUtil.h"
#include "framework/tools/RVTime.h"
#include "gamedata/kinds/GE_GameConst.h"

namespace {

constexpr float domeHeight = 12.5f;  // of the mesh, and its radius

}  // namespace

MeshRenderer* GE_DynamicForce_ConstantField::dome() const {
    return object().getBelow<MeshRenderer>(Search::InactiveToo);
}

void GE_DynamicForce_ConstantField::init() {
    RVBaseObject::init();
    object().setLocalScale(_fieldScale);
    const MeshRenderer* picture = dome();
    if (!picture || !picture->mesh) return;
    const Mesh& mesh = *picture->mesh;
    _originalColors.assign(mesh.colors().begin(), mesh.colors().end());
    // One color for each vertex, even if the mesh has fewer, because uncover walks colors and
    // vertices with the same index.
    _originalColors.resize(mesh.vertices().size());
    _originalUVs.assign(mesh.uvs().begin(), mesh.uvs().end());
    colors = _originalColors;
    uvs = _originalUVs;
}

// Readies a field for its next use. The kind, rank and life span are not reset here, so they hold
// their former values until someone sets them.
void GE_DynamicForce_ConstantField::refresh() {
    RVBaseObject::refresh();
    _radius = usualRadius;
    _fieldScale = 0.1f;
    _exitVal = 0.0f;
    carrier = nullptr;
    uvs = _originalUVs;
    object().setLocalScale(_fieldScale);
}

// The share applies to the squared radius: 1.5 means about 1.22 times the radius, or 380 instead
// of 310.
bool GE_DynamicForce_ConstantField::isWithin(const GE_BaseUnit& unit, float squaredShare) const {
    const Vec3 way(unit.x() - x(), 0.0f, unit.z() - z());
    return glm::dot(way, way) < squaredShare * _radius * _radius;
}

void GE_DynamicForce_ConstantField::updateNearbyUnits() {
    constexpr float margin = 1.5f;  // of the squared radius: who may get here within a second
    const GE_SubSys_UnitManager& units = *GE_SubSys_UnitManager::instance();
    _nearbyUnits.clear();
    const auto gather = [&](const UnitList& list) {
        for (const Ref<GE_BaseUnit>& unit : list)
            if (unit && isWithin(*unit, margin)) _nearbyUnits.push_back(unit);
    };
    if (fieldType == ENUM_FieldType::cloak) {
        gather(units.getHeroes());
        gather(units.getTowers());
    } else {
        gather(units.getEnemies());
    }
}

void GE_DynamicForce_ConstantField::onStep() {
    RVBaseObject::onStep();
    // Moved before the distance tests, so they count from where the carrier is now.
    if (carrier) object().setPosition(carrier->object().position());
    nearTargetsTimer += RVTime::deltaTime;
    if (nearTargetsTimer > 1.0f) {
        nearTargetsTimer = 0.0f;
        updateNearbyUnits();
    }
    for (const Ref<GE_BaseUnit>& unit : _nearbyUnits)
        if (unit && isWithin(*unit, 1.0f)) applyUnitEffect(*unit);
    doFX();
    uncover();
    // Comes last, as it may destroy the field.
    stepLife();
}

void GE_DynamicForce_ConstantField::applyUnitEffect(GE_BaseUnit& unit) const {
    constexpr float invisibleSeconds = 1.0f;
    switch (fieldType) {
        case ENUM_FieldType::cloak:
        // Renewed in each frame inside, so a unit that walks out stays hidden for up to a second
        // more.
        case ENUM_FieldType::enemyCloak: unit.goInvisible(invisibleSeconds); break;
        case ENUM_FieldType::disruption: unit.disrupt(); break;
        case ENUM_FieldType::quantum:
            unit.dealDamage(GE_GameConst::getSkillVal_quantumFieldDMG(static_cast<float>(fieldRank)) * RVTime::deltaP,
                            GE_GameConst::dmgType::energy, nullptr);
    }
}

// It goes on acting while it fades.
void GE_DynamicForce_ConstantField::stepLife() {
    constexpr float appearance = 0.01f, fading = 0.005f;  // a frame
    lifeSpan -= RVTime::deltaTime;
    if (lifeSpan >= 0.0f) {
        _exitVal = std::min(_exitVal + appearance * RVTime::deltaP, 1.0f);
        // Eases towards the radius divided by the mesh's size, 310 / 12.5 = 24.8. After setRadius
        // the dome follows gradually, while isWithin uses the new radius at once.
        _fieldScale += (_radius / domeHeight - _fieldScale) * RVTime::delta10;
        object().setLocalScale(_fieldScale);
        return;
    }
    // Fading starts from whatever had appeared: from 1 it takes about 200 frames, from 0.5 about
    // 100.
    _exitVal -= fading * RVTime::deltaP;
    if (_exitVal < 0.0f) destruct();
}

void GE_DynamicForce_ConstantField::doFX() {
    const float frames = RVTime::deltaP;
    for (size_t corner = 0; corner < uvs.size(); ++corner) {
        Vec2& uv = uvs[corner];
        const float u = _originalUVs[corner].x;
        switch (fieldType) {
            case ENUM_FieldType::cloak:
            case ENUM_FieldType::enemyCloak: uv.y += 0.001f * frames; break;
            case ENUM_FieldType::quantum: uv.y += 0.005f * frames; break;
            // The sway starts from the original u, so it does not add up, while v keeps running,
            // twice as fast at u = 1 as at u = 0.
            case ENUM_FieldType::disruption: uv = {u + std::sin(uv.y * 0.01f), uv.y - (u * 0.005f + 0.005f) * frames};
        }
    }
}

// From the ground up as it appears, and hidden from the top down as it goes.
void GE_DynamicForce_ConstantField::uncover() {
    MeshRenderer* picture = dome();
    if (!picture || !picture->mesh) return;
    Mesh& mesh = RVMeshUtil::ownMesh(*picture);
    for (size_t corner = 0; corner < colors.size(); ++corner) {
        // A corner at height 5 is uncovered once _exitVal reaches 0.4. Until then its color is
        // dimmed by _exitVal, not removed.
        const bool isCovered = _exitVal < mesh.vertices()[corner].y / domeHeight;
        colors[corner] = isCovered ? _originalColors[corner] * _exitVal : _originalColors[corner];
    }
    mesh.setColors(colors);
    mesh.setUVs(uvs);
}
