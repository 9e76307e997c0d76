#pragma once

// No scene of the game has this component.

#include "engine/base/Component.h"

namespace engine {
class Light;
}

namespace game::Ombrevo::Kestrune::Legacy {

// The lamp above a door. It is lit while the player stands in its trigger.
class DoorLight : public Component {
public:
    Ref<Light> lamp;

    void Start() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
};

}  // namespace game::Ombrevo::Kestrune::Legacy
