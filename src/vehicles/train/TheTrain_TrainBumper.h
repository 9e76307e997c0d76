#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Routine.h"

namespace game {

class CombatActorBase;

// The front of the train's engine. From half speed on it kills players and knocks actors away.
class TheTrain_TrainBumper : public Component {
public:
    float _killSpeedNormalizedThreshold = 0.5f;

    void OnTriggerEnter(Collider& other) override;

private:
    void Knock(CombatActorBase& actor);
    Routine Forget(Ref<CombatActorBase> actor);

    std::vector<Ref<CombatActorBase>> _kickedActors;  // actors that were knocked away within the last second
};

}  // namespace game
