#pragma once

#include "engine/net/NetworkStream.h"

namespace game {

// A part of a vehicle whose state the devices of a room share. The device that controls the vehicle sends it in the
// stream of the vehicle's VehicleSyncBehaviour; on the others the part glides to the state that they receive.
class ISyncBehaviour {
public:
    virtual ~ISyncBehaviour() = default;
    virtual void SyncInternal(bool isMine) = 0;  // called in every physics step
    virtual void Stream(NetworkStream& stream) = 0;
};

}  // namespace game
