#pragma once

#include <vector>

#include "engine/net/NetworkView.h"
#include "vehicles/net/ISyncBehaviour.h"

namespace game {

// Shares the state of a vehicle's parts with the room, in the order of the object tree. Offline it does nothing.
class VehicleSyncBehaviour : public NetworkComponent, public Streamed {
public:
    void Stream(NetworkStream& stream) override;
    void SendRpcToChildWithoutParams(const std::string& methodName, const CallInfo& info);

    void Wake() override;
    void PhysicsStep() override;

    static MethodTable Methods();

private:
    std::vector<Ref<ISyncBehaviour>> behavioursForSync;
};

}  // namespace game
