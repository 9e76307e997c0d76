#pragma once

#include <vector>

#include "core/ActorTypes.h"

namespace game::CombatActors::StatusEffects {

// The status effects of an actor, each kind once. ActorMind owns this, and interrupts the behaviour while there are
// any.
class StatusEffectsHandler {
public:
    // Adds only effects that interrupt the behaviour. Fire, infection, the gravity gun and the tornado don't: the actor
    // has flags for these.
    void AddEffect(StatusEffectType type);
    void RemoveEffect(StatusEffectType type);
    bool HasStatusEffect(StatusEffectType type) const;
    bool HasInterruptingEffect() const { return !_statusEffects.empty(); }
    void LogAllActiveEffects() const;

private:
    std::vector<StatusEffectType> _statusEffects;  // in the order in which they came
};

}  // namespace game::CombatActors::StatusEffects
