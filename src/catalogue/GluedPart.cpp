#include "catalogue/GluedPart.h"

#include "engine/base/World.h"
#include "online/session/Belongings.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "vehicles/CarController.h"
#include "vehicles/VehicleSeats.h"

namespace game {

void GluedPart::TakeOff() {
    // In a room the part still has the shell that it was placed in. Removing the shell removes the part on all devices.
    for (auto* shell : FindComponents<RealtimeAssetBundleHandler>())
        if (shell->ChildObject() == &gameObject) return TakeAway(shell->gameObject);
    LeaveVehicle();
}

void GluedPart::LeaveVehicle() {
    const Transform* vehicle = transform.Parent();
    gameObject.SetActive(false);
    Destroy(gameObject);
    if (!vehicle) return;
    if (auto* seats = vehicle->GetComponent<TarnwickOnline::VehicleSeats>()) seats->RemoveSeatOf(gameObject);
    if (auto* car = vehicle->GetComponent<Trundor::CarController>()) car->UpdateSize();
}

}  // namespace game
