#pragma once

#include "engine/net/NetworkStream.h"

namespace game {

// A part of a vehicle whose state the devices of a room share. The stream carries it from the one that controls the
// vehicle; the others let the part glide to what they hear.
class ISyncBehaviour : public Streamed {
public:
    virtual void SyncInternal(bool isMine) = 0;  // in every physics step
};

}  // namespace game
