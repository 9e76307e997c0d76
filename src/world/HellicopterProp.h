#pragma once

#include "engine/base/Component.h"

namespace game {

class FlyController;

// A rotor or propeller. That of a craft turns while somebody is inside, any other one all the time.
class HellicopterProp : public Component {
public:
    Vector3 axle = Vector3::Up;  // in the rotor's own directions
    bool checkFlyController = false;
    float selfPropSpeed = 360;  // degrees a second of a rotor without a craft

    // Lets the visible part of an object spin from now on, while its body stands still.
    static void SpinLooks(GameObject& object, float speed);

    void Start() override;
    void Update() override;

private:
    Ref<FlyController> flyController;
};

}  // namespace game
