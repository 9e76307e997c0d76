#pragma once

#include "engine/Forward.h"
#include "engine/math/Vector.h"

namespace game {

class Balloon;

// Something that the levitation syringe can lift off the ground.
class ILevitationSyringeTarget {
public:
    virtual ~ILevitationSyringeTarget() = default;
    virtual void ApplyLevitation(Vector3 direction) = 0;
};

// The body of an actor as portals and balloons use it. InteractableGravyObject implements it, and so does the class of
// that name for the simpler actors in space missions and among characters that players made. Blows use Hittable, and
// flames Flammable.
class IActorBody {
public:
    virtual ~IActorBody() = default;
    virtual void ActivatRagdoll() = 0;
    virtual void TeleportTo(const Transform& target, Vector3 direction) = 0;
    virtual bool TakesBalloons() const = 0;  // whether the balloon gun of rooms works on it
    virtual void ConnectBalloon(Balloon& balloon) = 0;
    virtual void DisconectBallon(Balloon& balloon) = 0;
    virtual bool BalloonsActive() const = 0;  // balloons carry the actor now
};

}  // namespace game
