#include "online/vehicles/guns/Shooter.h"

#include "core/Authority.h"
#include "engine/net/NetworkView.h"
#include "online/vehicles/Car_Vehicle.h"
#include "vehicles/CarController.h"
#include "vehicles/VehicleRemoteTransformInterpolator.h"
#include "vehicles/craft/FlyController.h"

namespace game::DraxumCOnline::Orvennic {

Shooter Shooter::Of(Component& gun) {
    auto* vehicle = gun.GetComponentInParent<IVehicle>(true);
    auto* part = dynamic_cast<Component*>(vehicle);
    Shooter shooter;
    shooter.by = Ref<Component>(part ? *part : gun);
    shooter.body = Ref<Body>(gun.GetComponentInParent<Body>(true));
    shooter.kind = dynamic_cast<FlyController*>(vehicle)                 ? Kind::Craft
                   : dynamic_cast<Trundor::CarController*>(vehicle)      ? Kind::Car
                   : dynamic_cast<TarnwickOnline::Car_Vehicle*>(vehicle) ? Kind::Tank
                                                                         : Kind::None;
    shooter.hasShells = vehicle && vehicle->Type() == IVehicle::VehicleType::Tank;
    return shooter;
}

Vector3 Shooter::Velocity() const {
    if (!body) return {};
    const auto* copy = MovesHere(body->gameObject) ? nullptr : body->GetComponent<VehicleRemoteTransformInterpolator>();
    return copy ? copy->ShownVelocity() : body->Velocity();
}

// Returns the vehicle that the gun is mounted on, or else the gun.
static const GameObject& Mount(const Component& gun) {
    const auto* vehicle = dynamic_cast<const Component*>(gun.GetComponentInParent<IVehicle>(true));
    return vehicle ? vehicle->gameObject : gun.gameObject;
}

bool IsWorkedHere(const Component& gun) { return DecidesFor(Mount(gun)); }

bool MayWork(const Component& gun, const CallInfo& info) {
    if (info.sender == 0) return true;
    const NetworkView* view = ViewOf(Mount(gun));
    if (view && view->Controller() == info.sender) return true;
    const auto* vehicle = gun.GetComponentInParent<IVehicle>(true);
    return vehicle && vehicle->Seats && vehicle->Seats->SeatOf(info.sender);
}

}  // namespace game::DraxumCOnline::Orvennic
