#pragma once

#include "engine/base/Component.h"
#include "engine/physics/Body.h"

namespace game {

class InteractableGravyObject;

// Stands on the root bone of a character that can fall. Once it has lain on something for 2 s the character gets up;
// the dead lie still.
class RootBoneRagdoll : public Component {
public:
    Ref<InteractableGravyObject> interactableGravyObject;  // the character with this bone; looked for if it is not set
    Ref<Body> rb;                                          // of the bone
    float reach = 0.45f;  // metres from the bone to what it lies on, before the size tool

    void Start() override;
    void PhysicsStep() override;

private:
    void StayDown();
    void LieStill();
    bool RestsOnSomething() const;

    float t = 0;  // seconds of lying, also with pauses
};

}  // namespace game
