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
    Ref<Transform> blades;  // what lies lower is not blown; may be absent
    float fanPower = 120;
    ForceMode forceMode = ForceMode::Force;
    bool centrilizeObject = false;    // blows every body, and draws it into the middle
    float stabilizationPower = 0;     // with which it does
    float characterVelocityMult = 1;  // the player feels this part of it
    float nonHumanoidsForceMult = 1;  // for each kilogram of what has no limbs

    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

protected:
    virtual void ApplyForce(Collider& part);
    virtual void FinishInteraction(Collider&) {}
    InteractableGravyObject* HeldBy(const Collider& part) const;
    // Of the force on a thing, what each of its solids gets: a sofa has thirteen, which all come to ApplyForce.
    static float ShareOfSolid(const Body& thing);
    // Lifts the player on this device off the ground and adds to his speed. False when it isn't a player at all.
    static bool BlowPlayer(const Collider& part, Vector3 velocity);

private:
    void TakeHold(Collider& part);

    std::unordered_map<Ref<Collider>, Ref<InteractableGravyObject>> collidersAndIgos;  // what it has knocked loose
};

}  // namespace game
