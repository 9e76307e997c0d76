#pragma once

#include "economy/events/AirdropPointer.h"
#include "engine/base/Component.h"
#include "engine/physics/PhysicsWorld.h"

namespace engine {
class Body;
}

namespace game {

// A crate that comes down on a parachute and lands on whatever is below it.
class FallingCrate : public Component {
public:
    Ref<Body> _rigidbody;
    Ref<GameObject> _parachute;          // shown while it falls
    Ref<AirdropPointer> _pointerTarget;  // shows where it is
    float _fallingSpeed = 5;             // metres a second

    void ShowPointer(float duration) { _pointerTarget->Show(duration); }
    void HidePointer() { _pointerTarget->Hide(); }
    void Remove() { Destroy(gameObject); }

    void Start() override;
    void Update() override;

protected:
    virtual void OnLanded() = 0;
    // Finds what is below the crate, at most `depth` metres.
    RaycastHit GroundBelow(float depth) const;

    bool _landed = false;
};

}  // namespace game
