#pragma once

#include <vector>

#include "core/ActorTypes.h"

namespace game::CombatActors::StatusEffects {

// What has hold of an actor at the moment, each kind once. ActorMind, which owns it, stops and resumes the
// behaviour with it.
class StatusEffectsHandler {
public:
    // Only what interrupts a behaviour is kept: fire, infection, the gravity gun and the tornado are the actor's flags.
    void AddEffect(StatusEffectType type);
    void RemoveEffect(StatusEffectType type);
    bool HasStatusEffect(StatusEffectType type) const;
    bool HasInterruptingEffect() const { return !_statusEffects.empty(); }
    void LogAllActiveEffects() const;

private:
    std::vector<StatusEffectType> _statusEffects;  // in the order in which they came
};

}  // namespace game::CombatActors::StatusEffects
