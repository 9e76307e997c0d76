#pragma once

#include <unordered_map>

#include "engine/base/Component.h"
#include "engine/physics/Body.h"

namespace game {

class InteractableGravyObject;

// A zone of wind that blows loose things, people and the player along its up direction.
class Fan : public Component {
public:
    // --- Designer's values ---
    Ref<Transform> blades;  // things that are lower than the blades are not blown; null: all are
    float fanPower = 120;
    ForceMode forceMode = ForceMode::Force;
    bool centrilizeObject = false;    // also blows bodies that are not loose, and draws all of them towards the middle
    float stabilizationPower = 0;     // strength of the pull to the middle, if centrilizeObject is true
    float characterVelocityMult = 1;  // the player's speed grows by fanPower divided by this
    float nonHumanoidsForceMult = 1;  // part of fanPower for each kilogram of a thing without limbs

    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

protected:
    virtual void ApplyForce(Collider& part);
    virtual void FinishInteraction(Collider&) {}
    InteractableGravyObject* HeldBy(const Collider& part) const;
    // Part of the force on a thing that each of its colliders gets: a sofa has thirteen, and ApplyForce is called for
    // each.
    static float ShareOfSolid(const Body& thing);
    // Lifts this device's player off the ground and adds to his speed. Returns false for things that are no player.
    static bool BlowPlayer(const Collider& part, Vector3 velocity);

private:
    void TakeHold(Collider& part);
    bool StandsOn(const Body* body) const;

    // Colliders that the wind has knocked loose.
    std::unordered_map<Ref<Collider>, Ref<InteractableGravyObject>> collidersAndIgos;
};

}  // namespace game
