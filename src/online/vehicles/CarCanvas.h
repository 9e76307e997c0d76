#pragma once

#include "engine/ui/Text.h"
#include "vehicles/IVehicle.h"

namespace game {

namespace Trundor {
class GameController;
}

namespace TarnwickOnline {

// What the screen has for gunners, and for those in an online tank or car, beside the stick and the fire button of all
// tanks: an area over which they drag to look round, the health of their vehicle, and its brake.
class CarCanvas : public Component {
public:
    Ref<GameObject> _shootButton;
    Ref<Text> _healthLabel;
    std::vector<Ref<GameObject>> ofVehicle;  // hidden from those who only have a gun
    bool BrakeActive = false;                // its driver holds the brake

    void SetBreakActive(bool on) { BrakeActive = on; }
    void ShowFor(IVehicle::SeatType seat);
    // Whoever works a gun has a button for it.
    void SetButtons(IVehicle::SeatType seat, IVehicle::VehicleType type);

    void OnEnable() override { BrakeActive = false; }
    void OnDisable() override { BrakeActive = false; }
};

// On the play screen. `shown` gets what appears with vehicles.
void AddCarCanvas(GameObject& screen, std::vector<Ref<GameObject>>& shown, Trundor::GameController& vehicles);

}  // namespace TarnwickOnline

}  // namespace game
