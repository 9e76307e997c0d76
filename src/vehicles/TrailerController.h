#pragma once

#include "vehicles/NetworkedVehicle.h"
#include "vehicles/kit/Trailer.h"
#include "vehicles/net/ISyncBehaviour.h"

namespace game::Trundor {

// A trailer in a room: the player whose car pulls it controls it for all. He gets it a moment after his device has
// asked for it, also when he drives on with a car to which somebody else has hitched the trailer.
class TrailerController : public NetworkedVehicle<Trailer>, public ISyncBehaviour {
public:
    bool IsPulledElsewhere() const { return puller; }  // by a car that another device controls

    // Friends who stand beside the trailer don't hold it either, and with it the car that pulls it.
    bool LetsFriendPass(Vector3) const override { return true; }
    void ConnectVehicle(Car* car) override;
    void PhysicsStep() override;
    void SyncInternal(bool isMine) override;
    void Stream(NetworkStream& stream) override;

private:
    void FollowCar();

    Ref<Car> waitingCar;  // the car that will pull the trailer as soon as this device controls it
    int puller = 0;       // view id of the car that pulls the trailer on another device; 0: none
};

}  // namespace game::Trundor
