#pragma once

#include "actors/CombatActorBase.h"

namespace game {

// A harmless animal: once it is awake it walks from place to place.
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
