#pragma once

#include "engine/base/Component.h"
#include "engine/math/Geometry.h"
#include "vehicles/ai/AIConfig.h"
#include "vehicles/kit/ICarControl.h"

namespace game::Trundor {

class AITrigger;
class Car;

// Drives the car on its object in place of a player.
class BaseAIControl : public Component, public ICarControl {
public:
    AIConfigRef AIConfigAsset;
    game::Trundor::BaseAIConfig BaseAIConfig;
    Ref<game::Trundor::Car> Car;
    Ref<AITrigger> ActiveTrigger;  // the boost zone that the car is in; null outside of all

    void SetActiveTrigger(AITrigger* trigger);

    void Start() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

protected:
    // Throttle if positive, brake if negative. Vertical() returns the value without its sign.
    float Vertical() const { return Acceleration + BrakeReverse; }
    void SetVertical(float value);

    bool HasWheel() const;  // false while a player drives, once the car is evil, and while another device moves it

    // Shared by all kinds of drivers.
    float LookAngle(Vector3 point) const;      // degrees, positive to the right
    float SpeedFactor(float lookAngle) const;  // part of the speed that the driver keeps in a bend
    float Throttle(float wantedSpeed) const;   // -1 to 1
    void SteerTo(float lookAngle);
    void TakeWheel();
    void WatchForBeingStuck(bool fullReverse);
    void BackUp();

    bool Reverse = false;  // the car backs up
    float ReverseTimer = 0;
    double LastReverceTime = -1e9;
};

}  // namespace game::Trundor
