#pragma once

#include "engine/Forward.h"
#include "engine/math/Vector.h"

namespace game {

class Balloon;

// What the levitation syringe lifts off the ground.
class ILevitationSyringeTarget {
public:
    virtual ~ILevitationSyringeTarget() = default;
    virtual void ApplyLevitation(Vector3 direction) = 0;
};

// The body of a fighter of either kind: the catalogue's, and the simpler ones of space missions and of characters that
// players made. Portals and balloons know him by it; blows reach him as a Hittable, flames as a Flammable.
class IActorBody {
public:
    virtual ~IActorBody() = default;
    virtual void ActivatRagdoll() = 0;
    virtual void TeleportTo(const Transform& target, Vector3 direction) = 0;
    virtual bool TakesBalloons() const = 0;  // from the balloon gun of a room
    virtual void ConnectBalloon(Balloon& balloon) = 0;
    virtual void DisconectBallon(Balloon& balloon) = 0;
    virtual bool BalloonsActive() const = 0;  // they carry him
};

}  // namespace game
