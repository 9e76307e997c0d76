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

    // What one sees of an object spins from now on, while its body stands still.
    static void SpinLooks(GameObject& object, float speed);

    void Start() override;
    void Update() override;

private:
    Ref<FlyController> flyController;
};

}  // namespace game
