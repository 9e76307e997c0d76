#pragma once

#include <string>
#include <vector>

#include "engine/render/Camera.h"
#include "vehicles/VehicleSeats.h"

namespace game {

class ViewController;
namespace Trundor {
class VehiclePassengerActivator;
}

// Something that players can get into and drive, fly or ride: a car, a tank, an aircraft, a horse.
//
// ViewController gets the player on this device in and out, and uses only this interface. Each vehicle knows itself
// which camera and which controls belong to a seat.
class IVehicle {
public:
    enum class VehicleType { Car, Tank, Ship };
    using SeatType = TarnwickOnline::VehicleSeats::SeatType;

    virtual ~IVehicle() = default;
    virtual VehicleType Type() const = 0;

    // --- Who is in it, the same on all devices ---
    Ref<TarnwickOnline::VehicleSeats> Seats;  // null: there is one seat, the driver's
    bool playerIn = false;                    // a player drives it
    Ref<GameObject> playerModel;              // the figure that is shown in the driver's seat
    bool isPlatform = false;                  // players build vehicles on it: things can be glued onto it

    // Whether any player sits in it, as a driver or passenger.
    bool IsManned() const { return playerIn || (Seats && Seats->IsAnyPlayerOnSeat()); }
    virtual void SetPlayerIn(bool inside) { playerIn = inside; }
    // Whether to believe another device that says that its player drives now, or does no more. In a vehicle with seats
    // only the player in the driver's seat can say so. Onto one without seats any player may get, and only its
    // controller or the host can say that he has got off.
    bool KnowsDriver(bool inside, const CallInfo& info) const {
        if (info.sender == 0) return true;
        const auto* seat = Seats ? Seats->SeatOf(info.sender) : nullptr;
        return Seats ? seat && seat->Type == SeatType::Driver : inside || info.IsFrom(Caller::OwnerOrHost);
    }
    virtual void SetNamePlate(const std::string& nickname) = 0;
    virtual bool HasRoom() const { return !Seats || Seats->IsAnySeatAvailable(); }

    // --- The player on this device ---
    bool Active = false;   // the player on this device drives it; false for passengers
    Ref<Camera> MyCamera;  // the camera of the player's seat; null: the view does not change
    Ref<Trundor::VehiclePassengerActivator> PassengerActivator;  // the view of passengers; null: that of the driver

    // Puts the player into this kind of seat, with its camera and controls. Returns false if there is no camera; then
    // he gets out again.
    virtual bool Activate(SeatType seat) = 0;
    // Called when the player has got out, has died or was thrown out. Must also end what a button that is still held
    // down does.
    virtual void Deactivate() = 0;
    virtual bool HoldsPlayer() const { return false; }  // true while the exit button does nothing
    // Returns the place of the player while he is inside. Monsters hunt him there.
    virtual Transform& TargetTransform() = 0;
    // The controls on the screen that belong to this vehicle.
    virtual std::vector<Ref<GameObject>> Controls(const ViewController& view) const = 0;

    // --- Damage ---
    virtual float Health() const = 0;  // from 100 down to 0
    virtual void DestroyMe() = 0;      // the vehicle explodes and kills all players inside
};

}  // namespace game
