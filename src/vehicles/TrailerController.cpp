#include "vehicles/TrailerController.h"

#include "catalogue/InteractableGravyObject.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeClient.h"
#include "vehicles/effects/CarLighting.h"
#include "vehicles/kit/Car.h"

namespace game::Trundor {

void TrailerController::ConnectVehicle(Car* car) {
    waits = {};
    puller = 0;
    auto* object = GetComponent<InteractableGravyObject>();
    if (!car || IsSimulatedHere() || !object) return NetworkedVehicle<Trailer>::ConnectVehicle(car);
    object->TakeOver();
    waits = Ref<Car>(car);
}

// A friend has hitched it, and this device has the car now.
void TrailerController::FollowCar() {
    if (IsSimulatedHere()) puller = 0;
    const NetworkView* view = puller ? Realtime().FindView(puller) : nullptr;
    auto* car = view ? view->GetComponentInChildren<Car>(true) : nullptr;
    if (!car || !car->IsSimulatedHere() || car->ConnectedTrailer || !car->TrailerConnectorPosition) return;
    constexpr float reach = 5;  // metres: nobody hangs his own on a car from afar
    if (Vector3::Distance(car->TrailerConnectorPosition->Position(), TrailerConnectorPosition->Position()) > reach)
        return;
    car->NearestTrailer = Ref<Trailer>(*this);
    car->TryConnectDisconnectTrailer();
}

void TrailerController::PhysicsStep() {
    FollowCar();
    if (waits && IsSimulatedHere()) {
        if (RB) RB->SetKinematic(false);
        ConnectVehicle(waits.Get());
    }
    if (ConnectedToCar && !IsSimulatedHere()) ConnectedToCar->TryConnectDisconnectTrailer();   // it was taken away
    if (!ConnectedToCar && IsSimulatedHere()) SupportTargetPos = DisconnectedSupportPosition;  // also when he is gone
    NetworkedVehicle<Trailer>::PhysicsStep();
}

// The others see what pulls it, so whether its leg is up, and which of its lamps shine.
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
