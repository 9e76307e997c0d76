#pragma once

#include <vector>

#include "core/IInteractable.h"
#include "engine/base/Component.h"
#include "engine/base/Event.h"

namespace game {

// Finds interactable things in front of the player on this device, and tells them so.
class Player_FrontInteractionTrigger : public Component {
public:
    float ahead = 0.8f, height = 1.1f, reach = 0.9f;  // metres

    Event<Logic::Common::IInteractable&> OnEntered, OnLeft;  // raised once each time

    void PhysicsStep() override;
    void OnDisable() override;

private:
    void Touch(const std::vector<Ref<Logic::Common::IInteractable>>& now);

    std::vector<Ref<Logic::Common::IInteractable>> touched;
};

}  // namespace game
