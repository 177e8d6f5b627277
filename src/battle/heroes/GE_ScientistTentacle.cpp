#include "battle/heroes/GE_ScientistTentacle.h"

#include <cmath>

#include "engine/math/Random.h"
#include "engine/scene/Fields.h"
#include "framework/tools/MathLib.h"

void GE_ScientistTentacle::fields(Fields& f) {
    GE_BaseSupportVehicle::fields(f);
    constexpr std::array names = {"parentA", "parentB", "parentC", "parentD", "parentE",
                                  "parentF", "parentG", "parentH", "tip"};
    for (size_t index = 0; index < segmentCount; ++index) f(names[index], segments[index]);
}

void GE_ScientistTentacle::init() {
    GE_BaseSupportVehicle::init();
    canFireAtAnyAngle = true;
    for (auto* waves : {&nod, &tilt})
        for (Wave& wave : *waves) wave = {MathLib::R360 * Random::uniform(), 0.0025f + 0.01f * Random::uniform()};
    _currentTurnRotation = fromEuler({0.0f, Random::between(0.0f, 360.0f), 0.0f});
    _currentWeaponRotation = fromEuler({0.0f, Random::between(0.0f, 360.0f), 0.0f});
}

bool GE_ScientistTentacle::canAttack() {
    constexpr float reach = 500.0f;
    if (!_aggressionTarget || !weaponParent) return false;
    return glm::distance(_aggressionTarget->object().position(), weaponParent->position()) < reach &&
           GE_BaseSupportVehicle::canAttack();
}

// It sways more the further out, and only as far as it has grown.
void GE_ScientistTentacle::onStep() {
    GE_BaseSupportVehicle::onStep();
    const float growth = object().localScale().y / 0.115f;
    for (size_t index = 0; index < segmentCount; ++index) {
        if (!segments[index]) continue;
        const auto place = static_cast<float>(index);
        nod[index].phase += nod[index].speed;
        tilt[index].phase += tilt[index].speed;
        const float bend = (33.0f * place - 24.0f) * 0.2f + std::sin(nod[index].phase) * (11.0f + 3.5f * place);
        Quat rotation = fromEuler({bend * growth, 0.0f, std::sin(tilt[index].phase) * (14.0f + 4.0f * place) * growth});
        if (index + 1 == segmentCount) rotation = slerp(rotation, {}, 0.5f);
        segments[index]->setLocalRotation(slerp(rotation, {}, 0.2f));
    }
}
