#pragma once

#include <functional>

#include "vehicles/control/CameraControllerBase.h"
#include "vehicles/control/UserInput.h"

namespace game::Trundor {

// Makes the template of what the player gets with a vehicle: input, camera and dashboard. Each of the two sets of
// vehicles has its own input and camera.
GameObject* MakePlayerTemplate(const char* name, const std::function<UserInput&(GameObject&)>& addInput,
                               const std::function<CameraControllerBase&(GameObject&)>& addCamera);

template <class Input, class Camera> GameObject* MakePlayerTemplate(const char* name) {
    return MakePlayerTemplate(
        name, [](GameObject& object) -> UserInput& { return object.AddComponent<Input>(); },
        [](GameObject& object) -> CameraControllerBase& { return object.AddComponent<Camera>(); });
}

}  // namespace game::Trundor
