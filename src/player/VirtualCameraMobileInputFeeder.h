#pragma once

#include <string>
#include <string_view>

#include "engine/render/Camera.h"

namespace game {

// Passes the drag over the look area to the camera rigs, as if a mouse had moved, and turns an object along the view of
// a camera.
class VirtualCameraMobileInputFeeder : public Component {
public:
    std::string _touchXMapTo = "Mouse X", _touchYMapTo = "Mouse Y";
    float _touchSpeedSensitivityX = 3, _touchSpeedSensitivityY = 3;
    Ref<Camera> camBrain;
    Ref<Transform> camTransformDir;

    float GetAxis(std::string_view name);

    void Start() override;
    void Update() override;
};

}  // namespace game
