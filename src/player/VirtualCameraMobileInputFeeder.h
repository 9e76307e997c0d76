#pragma once

#include <string>
#include <string_view>

#include "engine/render/Camera.h"

namespace game {

// Turns with the view of a camera, and answers what the look area or the mouse say to a camera rig.
class VirtualCameraMobileInputFeeder : public Component {
public:
    std::string _touchXMapTo = "Mouse X", _touchYMapTo = "Mouse Y";
    float _touchSpeedSensitivityX = 3, _touchSpeedSensitivityY = 3;
    Ref<Camera> camBrain;
    Ref<Transform> camTransformDir;

    float GetAxis(std::string_view name);

    void Update() override;
};

}  // namespace game
