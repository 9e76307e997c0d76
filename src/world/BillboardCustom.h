#pragma once

#include "engine/base/Component.h"
#include "engine/render/Camera.h"

namespace game {

// Faces the way that the main camera looks.
class BillboardCustom : public Component {
public:
    Ref<Camera> mainCamera;

    void Start() override { mainCamera = Camera::Main(); }
    void LateUpdate() override {
        if (mainCamera) transform.SetForward(mainCamera->transform.Forward());
    }
};

}  // namespace game
