#pragma once

#include "actors/behaviour/DefaultActorBehaviour.h"
#include "engine/base/Ref.h"
#include "engine/math/Vector.h"

namespace game {

class ShooterActor;

// Hunts like the default behaviour, but stands and shoots as soon as it sees its target in range.
class ShooterDefaultBehaviour : public DefaultActorBehaviour {
public:
    explicit ShooterDefaultBehaviour(ShooterActor& shooter);

    void Tick() override;

private:
    void Aim();
    Vector3 AimPoint();

    ShooterActor& _shooterActor;
    struct Sight {
        Ref<const Transform> target;
        Vector3 place;
        double time = 0;  // game time
    };
    Sight last;  // of the target, at the last shot
};

}  // namespace game
