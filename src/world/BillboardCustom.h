#pragma once

#include "engine/base/Component.h"
#include "engine/render/Camera.h"

namespace game {

// Turns its object to the direction in which the main camera looks.
class BillboardCustom : public Component {
public:
    Ref<Camera> mainCamera;

    void LateUpdate() override {
        // A map is there before the player, who gets a new camera when he respawns in a room.
        if (!mainCamera || !mainCamera->IsActiveAndEnabled()) mainCamera = Camera::Main();
        if (mainCamera) transform.SetForward(mainCamera->transform.Forward());
    }
};

}  // namespace game
