#pragma once

#include "vehicles/NetworkedVehicle.h"
#include "vehicles/kit/Trailer.h"
#include "vehicles/net/ISyncBehaviour.h"

namespace game::Trundor {

// In a room whoever pulls it moves it for all. It is his a moment after he has asked for it, as he does when he drives
// on with a car that somebody else has hitched it to.
class TrailerController : public NetworkedVehicle<Trailer>, public ISyncBehaviour {
public:
    void ConnectVehicle(Car* car) override;
    void PhysicsStep() override;
    void SyncInternal(bool isMine) override;
    void Stream(NetworkStream& stream) override;

private:
    void FollowCar();

    Ref<Car> waits;  // for it
    int puller = 0;  // the view of the car that pulls it on another device
};

}  // namespace game::Trundor
