#pragma once

#include "engine/base/Component.h"
#include "engine/math/Quaternion.h"

namespace game {

// Moves the points for a rider's feet round with the pedals, a little farther out than these.
class PedalTargetUpdater : public Component {
public:
    Ref<Transform> _pedalRoot;  // the crank, which turns about its right axis
    Ref<Transform> _center;
    Ref<Transform> _leftPedal, _rightPedal;
    Ref<Transform> _leftTarget, _rightTarget;
    float _radius = 0.45f;  // metres; measured when the component wakes
    float _targetOffset = 0.08f;
    float _leftAngleOffset = 90, _rightAngleOffset = -90;  // degrees

    void Wake() override;
    void LateUpdate() override;

private:
    void Place(const Ref<Transform>& target, float offset) const;

    Vector3 _rotationAxis;  // in the coordinates of `_center`, which moves with the vehicle
};

}  // namespace game
