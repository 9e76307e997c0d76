#pragma once

#include "engine/net/NetworkStream.h"

namespace game {

// A part of a vehicle whose state the devices of a room share. It travels in the stream of the vehicle's
// VehicleSyncBehaviour from the device that controls the vehicle; the others let the part glide to what they hear.
class ISyncBehaviour {
public:
    virtual ~ISyncBehaviour() = default;
    virtual void SyncInternal(bool isMine) = 0;  // in every physics step
    virtual void Stream(NetworkStream& stream) = 0;
};

}  // namespace game
