#pragma once

#include "vehicles/BikeController.h"
#include "vehicles/RidingSound.h"

namespace game::Trundor {

// A bicycle: its rider's feet turn the pedals and his hands hold the handlebar.
class Bike : public BikeController {
public:
    Ref<AudioSource> _engineSFX;  // of riding
    RidingSound riding;
    float _maxSpeed = 0;              // metres a second
    Ref<Transform> _pedal;            // the crank
    float _pedalRotationSpeed = 720;  // degrees a second at full speed
    Ref<Transform> _steeringWheel, _wheelHolder,
        _wheelModel;  // the front wheel turns with the one, tilts with the other
    Ref<Transform> _rightFootTarget, _leftFootTarget, _rightFootIK, _leftFootIK;  // the pedals, and where the feet go
    float _yOffsetFoot = 0.09f;                                                   // metres above the pedals
    Ref<Transform> _rightHandTarget, _leftHandTarget, _rightHandIK, _leftHandIK;  // the grips, and where the hands go

    void Wake() override;
    void OnDisable() override;
    void Update() override;

private:
    void MoveRider();

    float _pedalAngle = 0;
};

}  // namespace game::Trundor
