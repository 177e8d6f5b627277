#include "battle/core/status/StatusEffects.h"

#include <algorithm>

#include "battle/core/status/GE_BaseUnitAffector.h"

bool StatusEffects::empty() const {
    return std::ranges::none_of(effects, [](const auto& effect) { return effect != nullptr; });
}

GE_BaseUnitAffector* StatusEffects::named(std::string_view name) const {
    for (const auto& effect : effects)
        if (effect && effect->affectorName == name) return effect.get();
    return nullptr;
}

void StatusEffects::add(std::shared_ptr<GE_BaseUnitAffector> effect) {
    for (size_t index = 0; index < effects.size(); ++index)
        if (effects[index] && effects[index]->affectorName == effect->affectorName) removeAt(index);
    effects.push_back(std::move(effect));
    forgetGaps();
}

void StatusEffects::clear() {
    for (size_t index = effects.size(); index-- > 0;)
        if (effects[index]) removeAt(index);
    forgetGaps();
}

void StatusEffects::removeExpired() {
    for (size_t index = effects.size(); index-- > 0;)
        if (effects[index] && effects[index]->effectLifespan < 0.0f) removeAt(index);
    forgetGaps();
}

void StatusEffects::removeAt(size_t index) {
    const std::shared_ptr<GE_BaseUnitAffector> effect = std::move(effects[index]);
    effects[index] = nullptr;
    effect->removeAffector();
}

void StatusEffects::forgetGaps() {
    if (walks == 0) std::erase(effects, nullptr);
}
