#pragma once

#include "engine/base/Event.h"
#include "engine/physics/Collider.h"

namespace game {

// The zone behind the finish line.
class PlayerColliderTrigger : public Component {
public:
    Event<> OnPlayerDetected;  // the local player has reached the zone for the first time in this round

    void OnTriggerEnter(Collider& other) override;
};

}  // namespace game
