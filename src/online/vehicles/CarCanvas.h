#pragma once

#include "engine/ui/Text.h"
#include "vehicles/IVehicle.h"

namespace game {

namespace Trundor {
class GameController;
}

namespace TarnwickOnline {

// The screen's controls for gunners, and for players in a tank or car that only rooms have, besides the stick and the
// fire button of all tanks: an area over which they drag to look round, the health of their vehicle, and its brake.
class CarCanvas : public Component {
public:
    Ref<GameObject> _shootButton;
    Ref<Text> _healthLabel;
    std::vector<Ref<GameObject>> ofVehicle;  // hidden from gunners
    bool BrakeActive = false;                // the driver holds the brake

    void SetBreakActive(bool on) { BrakeActive = on; }
    void ShowFor(IVehicle::SeatType seat);
    // Shows the fire button to players who work a gun.
    void SetButtons(IVehicle::SeatType seat, IVehicle::VehicleType type);

    void OnEnable() override { BrakeActive = false; }
    void OnDisable() override { BrakeActive = false; }
};

// Adds the controls to the play screen, and to `shown` what appears when the player is in a vehicle.
void AddCarCanvas(GameObject& screen, std::vector<Ref<GameObject>>& shown, Trundor::GameController& vehicles);

}  // namespace TarnwickOnline

}  // namespace game
