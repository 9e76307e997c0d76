#pragma once

#include "vehicles/tank/TankKit.h"

namespace game {

enum class FireButtonPressedState;
class GunsController;
struct Hit;
class TurretController;
namespace Trundor {
class CarController;
}

// A tank of the game. The player in the driver's seat drives it, turns its turret by looking round, and fires.
class TanksController : public TankKit::Tank {
public:
    Ref<Trundor::CarController> carController;
    Ref<GunsController> gunsController;
    Ref<TurretController> turretController;

    bool IsLocalControlledVehicle() const;
    void SetLocalControlState(bool on);
    void OnPlayerIn(bool inside);
    void Shoot(FireButtonPressedState state);

    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

protected:
    void ReadInput() override;
    bool IsDriven() const override;

private:
    void FindParts();
    void RunEngine(bool on);

    bool hearsFireButton = false;
};

class TanksAntiStuckSystem : public TankKit::AntiStuck {};

// Breaks a track when something hits the tank hard beside or below it, on all devices of a room.
class TanksDamageController : public TankKit::TrackBreaker {
public:
    void Feel(const Hit& hit);
    void BreakTrack(bool left);  // called by name

    static MethodTable Methods();
};

}  // namespace game
