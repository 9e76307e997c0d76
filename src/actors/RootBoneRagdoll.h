#pragma once

#include "engine/base/Component.h"
#include "engine/physics/Body.h"

namespace game {

class InteractableGravyObject;

// Added to the root bone of a character that can fall. After lying on something for 2 seconds the character gets up; a
// dead one lies still.
class RootBoneRagdoll : public Component {
public:
    Ref<InteractableGravyObject> interactableGravyObject;  // the character with this bone; searched if not set
    Ref<Body> rb;                                          // the body of this bone
    float reach = 0.45f;  // metres from the bone to the thing below, at the character's original size

    void Start() override;
    void PhysicsStep() override;

private:
    void StayDown();
    void LieStill();
    bool RestsOnSomething() const;

    float t = 0;  // seconds of lying so far; pauses don't reset them
};

}  // namespace game
