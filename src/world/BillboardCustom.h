#pragma once

#include "engine/base/Component.h"
#include "engine/render/Camera.h"

namespace game {

// Turns its object to the direction in which the main camera looks.
class BillboardCustom : public Component {
public:
    void LateUpdate() override {
        if (const Camera* camera = Camera::Main()) transform.SetForward(camera->transform.Forward());
    }
};

}  // namespace game
