#pragma once

#include "engine/base/Component.h"
#include "engine/physics/Body.h"

namespace game {

class TornadoActivator;

// A tornado that the player or a spell steers. It blows only while it is driven.
class TornadoController : public Component {
public:
    bool NonRemovableFromClearButton = false;                   // the tornado belongs to the map
    Ref<Transform> HorizontalCamera;                            // the player's input is relative to its directions
    float _widthGroundCheck = 0.6f, _heightGroundCheck = 1.4f;  // metres to the sides, and down from a metre above it
    float _moveSpeed = 6;                                       // metres a second

    void SetControlledByPlayer(bool on);
    void MoveInDirection(Vector3 direction);  // called by a spell that steers the tornado
    void SetKinematic(bool on);

    void Wake() override;
    void Start() override;
    void PhysicsStep() override;

private:
    void BlowForOthers();
    bool IsGrounded() const;
    void LimitFall();
    void SetDrag(bool grounded);

    Ref<Body> rb;
    Ref<TornadoActivator> activator;
    bool _controlledByPlayer = false;
    Vector3 seenAt;  // the tornado's place one physics step ago
};

}  // namespace game
