#pragma once

#include "engine/base/Component.h"
#include "engine/render/Camera.h"

namespace game::Trundor {

class VehicleController;

// What belongs to the vehicle that the player uses: the camera behind it. All is on the first child of its object.
class InitializePlayer : public Component {
public:
    Ref<VehicleController> Vehicle;
    Ref<Camera> baseCamera;

    virtual bool Initialize(VehicleController& vehicle);
};

}  // namespace game::Trundor
