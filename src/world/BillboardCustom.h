#pragma once

#include "engine/base/Component.h"
#include "engine/render/Camera.h"

namespace game {

// Turns its object to the direction in which the main camera looks.
class BillboardCustom : public Component {
public:
    Ref<Camera> mainCamera;

    void Start() override { mainCamera = Camera::Main(); }
    void LateUpdate() override {
        if (mainCamera) transform.SetForward(mainCamera->transform.Forward());
    }
};

}  // namespace game
