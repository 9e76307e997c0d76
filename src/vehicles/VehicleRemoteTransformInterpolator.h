#pragma once

#include "engine/net/NetworkView.h"
#include "engine/physics/Body.h"

namespace game {

// Lets a vehicle of a room be moved by physics on the device of its owner alone.
class VehicleRemoteTransformInterpolator : public NetworkComponent {
public:
    void RefreshOwnershipState() {
        if (Body* body = GetComponent<Body>()) body->SetKinematic(!View().IsMine());
    }
};

}  // namespace game
