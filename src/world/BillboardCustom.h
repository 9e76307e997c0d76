#pragma once

#include "engine/base/Component.h"
#include "engine/render/Camera.h"

namespace game {

// Turns its object to the direction in which the player looks, also from a vehicle.
class BillboardCustom : public Component {
public:
    void LateUpdate() override {
        if (const Camera* camera = Camera::OnScreen()) transform.SetForward(camera->transform.Forward());
    }
};

}  // namespace game
