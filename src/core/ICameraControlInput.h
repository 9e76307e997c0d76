#pragma once

#include "engine/math/Vector.h"

namespace game {

// Tells how far the player has dragged the view of a vehicle.
class ICameraControlInput {
public:
    virtual ~ICameraControlInput() = default;
    virtual Vector2 Delta() const = 0;  // pixels since the last tick
    virtual bool HasInput() const = 0;
    virtual void Tick() = 0;  // call once a frame
};

}  // namespace game
