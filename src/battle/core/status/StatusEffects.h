// The status effects that one unit carries, by name. They may come, go and end the unit while they are walked.
#pragma once

#include <memory>
#include <string_view>
#include <vector>

class GE_BaseUnitAffector;

class StatusEffects {
public:
    bool empty() const;
    GE_BaseUnitAffector* named(std::string_view name) const;
    void add(std::shared_ptr<GE_BaseUnitAffector> effect);  // in place of one of its name
    void clear();                                           // each is told

    // From the newest to the oldest; those that join meanwhile are not visited.
    template <class Visit>
    void forEach(const Visit& visit) {
        ++walks;
        for (size_t index = effects.size(); index-- > 0;)
            if (const std::shared_ptr<GE_BaseUnitAffector> effect = effects[index]) visit(*effect);
        --walks;
        forgetGaps();
    }
    void removeExpired();

private:
    void removeAt(size_t index);
    void forgetGaps();

    std::vector<std::shared_ptr<GE_BaseUnitAffector>> effects;  // with gaps while they are walked
    int walks = 0;
};
