#pragma once

#include "engine/base/Component.h"
#include "engine/render/Camera.h"

namespace game::Trundor {

// What a passenger sees.
class VehiclePassengerActivator : public Component {
public:
    Ref<Camera> MyCamera;

    void Activate() { Show(true); }
    void Deactivate() { Show(false); }

private:
    void Show(bool on) {
        gameObject.SetActive(on);
        if (MyCamera) MyCamera->gameObject.SetActive(on);
    }
};

}  // namespace game::Trundor
