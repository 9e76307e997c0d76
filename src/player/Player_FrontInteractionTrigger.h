#pragma once

#include <vector>

#include "core/IInteractable.h"
#include "engine/base/Component.h"
#include "engine/base/Event.h"

namespace game {

// Tells things that the player on this device stands before them.
class Player_FrontInteractionTrigger : public Component {
public:
    float ahead = 0.8f, height = 1.1f, reach = 0.9f;  // metres

    Event<Logic::Common::IInteractable&> OnEntered, OnLeft;  // once each time

    void PhysicsStep() override;
    void OnDisable() override;

private:
    void Touch(const std::vector<Ref<Logic::Common::IInteractable>>& now);

    std::vector<Ref<Logic::Common::IInteractable>> touched;
};

}  // namespace game
