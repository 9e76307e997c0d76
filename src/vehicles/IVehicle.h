#pragma once

#include <string>
#include <vector>

#include "engine/render/Camera.h"
#include "online/vehicles/VehicleSeats.h"

namespace game {

class ViewController;
namespace Trundor {
class VehiclePassengerActivator;
}

// Something that players board and drive: a car, a tank, a craft, an animal to ride. It has seats, controls, a view and
// an end.
//
// ViewController boards it for the player on this device and asks nothing else of it; the vehicle itself knows which
// controls and which camera belong to a seat.
class IVehicle {
public:
    enum class VehicleType { Car, Tank, Ship };
    using SeatType = TarnwickOnline::VehicleSeats::SeatType;

    virtual ~IVehicle() = default;
    virtual VehicleType Type() const = 0;

    // --- Who is in it, the same on all devices ---
    Ref<TarnwickOnline::VehicleSeats> Seats;  // without them whoever boards it drives
    bool playerIn = false;                    // somebody drives it
    Ref<GameObject> playerModel;              // the figure of its driver
    bool isPlatform = false;                  // the tool gun may take hold of it and glue things onto it

    virtual void SetPlayerIn(bool inside) { playerIn = inside; }
    // Whether he who says so may: who sits at the wheel. A mount without seats is anybody's who gets on, and only its
    // rider or the host says that he is off.
    bool KnowsDriver(bool inside, const CallInfo& info) const {
        if (info.sender == 0) return true;
        const auto* seat = Seats ? Seats->SeatOf(info.sender) : nullptr;
        return Seats ? seat && seat->Type == SeatType::Driver : inside || info.IsFrom(Caller::OwnerOrHost);
    }
    virtual void SetNamePlate(const std::string& nickname) = 0;
    virtual bool HasRoom() const { return !Seats || Seats->IsAnySeatAvailable(); }

    // --- The player on this device ---
    bool Active = false;   // he drives it
    Ref<Camera> MyCamera;  // what he sees from his seat; none: the camera stays as it is
    Ref<Trundor::VehiclePassengerActivator> PassengerActivator;  // what a passenger sees; none: what the driver does

    // He sits there from now on. False: he can't see anything from there, and gets out again.
    virtual bool Activate(SeatType seat) = 0;
    // He is out, dead or thrown out. All that he did with it ends, also what a held button does.
    virtual void Deactivate() = 0;
    virtual bool HoldsPlayer() const { return false; }  // he can't get out by himself now
    // Where he is meanwhile: there he is hunted, and from there he gets out.
    virtual Transform& TargetTransform() = 0;
    // What he has on the screen.
    virtual std::vector<Ref<GameObject>> Controls(const ViewController& view) const = 0;

    // --- Its end ---
    virtual float Health() const = 0;  // from 100 down to 0
    virtual void DestroyMe() = 0;      // bursts; nobody in it survives
};

}  // namespace game
