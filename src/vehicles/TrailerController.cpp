#include "vehicles/TrailerController.h"

#include "catalogue/InteractableGravyObject.h"
#include "vehicles/effects/CarLighting.h"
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
    if (ConnectedToCar && !IsSimulatedHere()) ConnectedToCar->TryConnectDisconnectTrailer();   // it was taken away
    if (!ConnectedToCar && IsSimulatedHere()) SupportTargetPos = DisconnectedSupportPosition;  // also when he is gone
    RoomVehicle<Trailer>::PhysicsStep();
}

// The others see whether its leg is up and which of its lamps shine.
void TrailerController::SyncInternal(bool isMine) {
    if (!isMine) MoveLeg();
}

void TrailerController::Stream(NetworkStream& stream) {
    bool hooked = bool(ConnectedToCar);
    int lights = CarLighting ? CarLighting->ShownLights() : 0;
    stream.Sync(hooked);
    stream.Sync(lights);
    if (stream.IsWriting()) return;
    SupportTargetPos = hooked ? ConnectedSupportPosition : DisconnectedSupportPosition;
    if (CarLighting) CarLighting->ShowLights(lights);
}

}  // namespace game::Trundor
