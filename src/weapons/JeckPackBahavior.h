#pragma once

#include "core/Singleton.h"
#include "engine/ui/Image.h"

namespace game {

// The tank of the player's jetpack. While there is fuel the jump button thrusts; with an empty tank it jumps.
class JeckPackBahavior : public Singleton<JeckPackBahavior> {
public:
    float fuelConsumptionRate = 0.5f;  // of the tank, in a real second of thrust
    float boostForce = 5;              // metres a second upwards
    Ref<Image> fuelBar;                // on the play screen; at first the one called "JetpackFuel"

    float Fuel() const { return fuel; }  // 0 to 1
    bool HasFuel() const { return fuel > 0; }
    void UpdateBoost();  // once a frame of thrust
    void SetFull();
    void SetEmpty();          // he has no jetpack any more, until it is filled
    void Refill(float part);  // of the tank
    bool IsThrusting() const;

    void Start() override;

private:
    void SetFuel(float amount);
    void ShowGauge() const;
    static bool IsForbidden();  // on this map

    float fuel = 1;
    bool carried = true;
    double thrustAt = -1;  // real time of the last thrust
};

}  // namespace game
