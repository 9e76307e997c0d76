#include "vehicles/TrailerController.h"

#include "catalogue/InteractableGravyObject.h"
#include "vehicles/kit/Car.h"

namespace game::Trundor {

void TrailerController::ConnectVehicle(Car* car) {
    waits = {};
    auto* object = GetComponent<InteractableGravyObject>();
    if (!car || IsSimulatedHere() || !object) return RoomVehicle<Trailer>::ConnectVehicle(car);
    object->TakeOver();
    waits = Ref<Car>(car);
}

void TrailerController::PhysicsStep() {
    if (waits && IsSimulatedHere()) {
        if (RB) RB->SetKinematic(false);
        ConnectVehicle(waits.Get());
    }
    if (ConnectedToCar && !IsSimulatedHere()) ConnectedToCar->TryConnectDisconnectTrailer();  // it was taken away
    RoomVehicle<Trailer>::PhysicsStep();
}

// The others see whether its leg is up.
void TrailerController::SyncInternal(bool isMine) {
    if (!isMine) MoveLeg();
}

void TrailerController::Stream(NetworkStream& stream) {
    bool hooked = bool(ConnectedToCar);
    stream.Sync(hooked);
    if (!stream.IsWriting()) SupportTargetPos = hooked ? ConnectedSupportPosition : DisconnectedSupportPosition;
}

}  // namespace game::Trundor
