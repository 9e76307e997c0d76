#pragma once

#include "actors/powers/SuperPowerBase.h"
#include "core/GameObjectType.h"
#include "engine/base/Task.h"

namespace game {

// Calls helpers that fight on the actor's side.
class MinionsSuperPower : public SuperPowerBase {
public:
    int _minionsCount = 3;
    std::vector<std::string> _types;  // names of GameObjectTypes; each helper is one of them at random
    float _minOffsetFromActor = 2, _maxOffsetFromActor = 3;  // metres along each axis

    bool Casting = false;

    bool StrikesWithPose() const override { return false; }
    void SwitchActive(bool activate, Transform* target) override;

    void Wake() override;

protected:
    void Attack() override {}

private:
    Routine ActivateSuperpower();
    Task<> SpawnMinions();
    bool TryGetRandomPointOnGround(Vector3& position) const;
    Vector3 GetRandomPos() const;

    std::vector<GameObjectType> _goTypes;
    RoutineHandle _activateSuperpower;
};

}  // namespace game
