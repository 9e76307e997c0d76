#pragma once

#include "actors/CombatActorBase.h"

namespace game {

// An actor that burns its target with beams from a distance.
class Stalker : public CombatActorBase {
public:
    virtual void LaserAttack(Transform* target, bool dealDamage) = 0;  // every frame of its fight
    virtual void DeactivateLaser() = 0;
    virtual void SetAimWeight(float weight) = 0;  // how far its body turns to the target, 0 to 1
};

}  // namespace game
