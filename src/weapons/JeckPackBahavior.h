#pragma once

#include "core/Singleton.h"
#include "engine/ui/Image.h"

namespace game {

// The player's jetpack. While its tank has fuel, the jump button thrusts; with an empty tank the player jumps.
class JeckPackBahavior : public Singleton<JeckPackBahavior> {
public:
    float fuelConsumptionRate = 0.5f;  // part of the tank that a real second of thrust takes
    float boostForce = 5;              // metres a second upwards
    Ref<Image> fuelBar;                // on the play screen; null: it finds the object "JetpackFuel"

    float Fuel() const { return fuel; }  // 0 to 1
    bool HasFuel() const { return fuel > 0; }
    void UpdateBoost();  // call in each frame with thrust
    void SetFull();
    void SetEmpty();          // removes the jetpack until it is filled again
    void Refill(float part);  // adds this part of a full tank
    bool IsThrusting() const;

    void Start() override;

private:
    void SetFuel(float amount);
    void ShowGauge() const;
    static bool IsForbidden();  // whether this map allows no jetpack

    float fuel = 1;
    bool carried = true;
    double thrustAt = -1;  // real time of the last thrust
};

}  // namespace game
