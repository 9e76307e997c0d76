#pragma once

#include <string>
#include <string_view>

#include "engine/render/Camera.h"

namespace game {

// Lets the player turn camera rigs with the look area, as he would with a mouse; and turns an object with the view of a
// camera.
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
