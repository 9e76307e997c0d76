#pragma once

#include "actors/CombatActorBase.h"

namespace game {

// A harmless animal, which walks from place to place once it is active.
class NormalAnimal : public CombatActorBase {
public:
    void Update() override;
    void Activate() override;

private:
    Routine Patrol();
    bool TryPoint(Vector3& point) const;

    RoutineHandle patrol;
};

}  // namespace game
