#include "vehicles/TrailerController.h"

#include "catalogue/InteractableGravyObject.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeClient.h"
#include "vehicles/effects/CarLighting.h"
#include "vehicles/kit/Car.h"

namespace game::Trundor {

void TrailerController::ConnectVehicle(Car* car) {
    waitingCar = {};
    puller = 0;
    auto* object = GetComponent<InteractableGravyObject>();
    if (!car || IsSimulatedHere() || !object) return NetworkedVehicle<Trailer>::ConnectVehicle(car);
    object->TakeOver();
    waitingCar = Ref<Car>(car);
}

// Hitches the trailer here when another player has hitched it to a car that this device now controls.
void TrailerController::FollowCar() {
    if (IsSimulatedHere()) puller = 0;
    const NetworkView* view = puller ? Realtime().FindView(puller) : nullptr;
    auto* car = view ? view->GetComponentInChildren<Car>(true) : nullptr;
    constexpr float reach = 5;  // metres; otherwise others could hang their trailers on this player's car from afar
    if (!car || !car->IsSimulatedHere() || car->ConnectedTrailer || GapTo(*car) > reach) return;
    car->NearestTrailer = Ref<Trailer>(*this);
    car->TryConnectDisconnectTrailer();
}

void TrailerController::PhysicsStep() {
    FollowCar();
    if (waitingCar && IsSimulatedHere()) {
        if (RB) RB->SetKinematic(false);
        ConnectVehicle(waitingCar.Get());
    }
    // Another device took the trailer away.
    if (ConnectedToCar && !IsSimulatedHere()) ConnectedToCar->TryConnectDisconnectTrailer();
    // Lowers the support, also when the player who pulled the trailer has left.
    if (!ConnectedToCar && IsSimulatedHere()) SupportTargetPos = DisconnectedSupportPosition;
    NetworkedVehicle<Trailer>::PhysicsStep();
}

// Moves the leg on the other devices. The stream tells them which car pulls the trailer, and so whether the leg is up,
// and which lamps shine.
void TrailerController::SyncInternal(bool isMine) {
    if (!isMine) MoveLeg();
}

void TrailerController::Stream(NetworkStream& stream) {
    const NetworkView* car = ConnectedToCar ? ViewOf(ConnectedToCar->gameObject) : nullptr;
    int pulledBy = car ? car->Id() : 0;
    int lights = CarLighting ? CarLighting->ShownLights() : 0;
    stream.Sync(pulledBy);
    stream.Sync(lights);
    if (stream.IsWriting()) return;
    puller = pulledBy;
    SupportTargetPos = puller ? ConnectedSupportPosition : DisconnectedSupportPosition;
    if (CarLighting) CarLighting->ShowLights(lights);
}

}  // namespace game::Trundor
