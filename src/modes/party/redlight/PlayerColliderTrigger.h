#pragma once

#include "engine/base/Event.h"
#include "engine/physics/Collider.h"

namespace game {

// The zone where the run ends.
class PlayerColliderTrigger : public Component {
public:
    Event<> OnPlayerDetected;  // the own player has reached it, for the first time in this round

    void OnTriggerEnter(Collider& other) override;
};

}  // namespace game
