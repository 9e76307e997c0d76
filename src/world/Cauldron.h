#pragma once

#include <cmath>
#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Routine.h"

namespace game {

class CombatActorBase;
class InteractableGravyObject;
class MuzzleFlash;
class PlayerBody;

// Swallows what falls into its trigger: things and actors vanish, bombs go off, and the player dies.
class Cauldron : public Component {
public:
    Ref<MuzzleFlash> muzzleFlash;  // a splash; null: none
    float foot = -INFINITY;        // metres above its place; actors who stand lower are beside it, not in it

    void OnTriggerEnter(Collider& other) override { Take(other, true); }
    void OnTriggerStay(Collider& other) override { Take(other, false); }

protected:
    // Removes an object that was caught, after a moment.
    virtual Routine DelayDestroy(Ref<GameObject> object);

private:
    void Take(Collider& other, bool entered);
    bool StandsBeside(const InteractableGravyObject& thing) const;
    void Drown(PlayerBody& player);
    void Swallow(InteractableGravyObject& thing);
    bool TakeRider(CombatActorBase& actor);  // returns whether the player rode the actor
    void EndRide(InteractableGravyObject& thing);

    std::vector<Ref<GameObject>> _objectsWaitingToDestroy;  // objects caught already, waiting to be removed
};

}  // namespace game
