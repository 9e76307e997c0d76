#pragma once

#include "engine/base/Component.h"

namespace game {

class FlyController;

// A rotor or propeller. One of a craft turns while somebody is in that, any other all the time.
class HellicopterProp : public Component {
public:
    Vector3 axle = Vector3::Up;  // in its own directions
    bool checkFlyController = false;
    float selfPropSpeed = 360;  // degrees a second, of one without a craft

    void Start() override;
    void Update() override;

private:
    Ref<FlyController> flyController;
};

}  // namespace game
