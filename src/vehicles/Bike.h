#pragma once

#include "vehicles/BikeController.h"
#include "vehicles/RidingSound.h"

namespace game::Trundor {

// A bicycle: its rider's feet turn the pedals and his hands hold the handlebar.
class Bike : public BikeController {
public:
    Ref<AudioSource> _engineSFX;  // sound of riding
    RidingSound riding;
    float _maxSpeed = 0;              // metres a second
    Ref<Transform> _pedal;            // the crank
    float _pedalRotationSpeed = 720;  // degrees a second at full speed
    Ref<Transform> _steeringWheel, _wheelHolder,
        _wheelModel;  // turns with _steeringWheel, tilts with _wheelHolder
    // The pedals, and the points that the feet go to.
    Ref<Transform> _rightFootTarget, _leftFootTarget, _rightFootIK, _leftFootIK;
    float _yOffsetFoot = 0.09f;  // metres above the pedals
    // The grips, and the points that the hands go to.
    Ref<Transform> _rightHandTarget, _leftHandTarget, _rightHandIK, _leftHandIK;

    void Wake() override;
    void OnDisable() override;
    void Update() override;

private:
    void MoveRider();

    float _pedalAngle = 0;
};

}  // namespace game::Trundor
