#pragma once

#include "engine/base/Static.h"
#include "vehicles/IVehicle.h"
#include "vehicles/VehicleSeats.h"
#include "vehicles/control/GameControllerBase.h"

namespace game {

class LookJoystick;
class MobileUICar;
class ShootButton;
namespace TarnwickOnline {
class CarCanvas;
}

namespace Trundor {

class CarController;

enum class VehicleType { None, Car, CarWithTrailer, Truck, Trailer, TruckWithTrailer, Horse };

// Gives vehicles to the player, with the controls that belong to each. Its object is inactive while he is dead.
class GameController : public GameControllerBase {
public:
    using SeatType = TarnwickOnline::VehicleSeats::SeatType;

    static GameController* Instance() { return instance->Get(); }  // also an inactive one

    Ref<GameObject> tankUiDynamicJoystick, crosshair, characterThings, _stationaryWeaponUI;
    Ref<ShootButton> tankShootButton, StationaryWeaponButton;
    Ref<LookJoystick> StationaryWeaponLookJoystick;
    Ref<MobileUICar> _mobileUICar;
    Ref<TarnwickOnline::CarCanvas> roomCanvas;  // for the tanks and cars that there are only in rooms
    SeatType currentSeatType = SeatType::Driver;

    // Returns the object that holds the player's input and camera for this car; null for a weapon that stands still.
    InitializePlayer* SetCar(CarController& car, SeatType seat);
    void SetVehiclePlayerControllerActive(bool active);  // false while the player looks through another camera
    // Shows the stick and the fire button of a tank, for vehicles that have no CarController.
    void ShowTankControls(SeatType seat, IVehicle::VehicleType type);

    void Wake() override;

protected:
    InitializePlayer* UpdateSelectedCar(InitializePlayer* player, Car* car) override;
    bool OwnsVehicle(const VehicleController& vehicle) const override;
    Vector3 PlayerPosition() const override;

private:
    void ShowControls(const CarController& car, bool tank);
    void UpdatePassengerVehicleUi(bool isPassenger, bool isTank, bool isCar, bool isPublicTransport, VehicleType type);

    static inline Static<Ref<GameController>> instance;
};

}  // namespace Trundor

}  // namespace game
