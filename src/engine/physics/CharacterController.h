#pragma once

#include "engine/physics/Collider.h"

namespace engine {

class MovingFloor;

// Sides on which a character touched something during its last move, as bits.
namespace Touched {
inline constexpr int Nothing = 0, Sides = 1, Above = 2, Below = 4;
}

// An upright capsule that walks: it slides along walls, climbs steps and slopes and never falls over. It pushes nothing
// by itself, but its object is told about everything that it runs into (OnControllerHit). The capsule moves
// only through Move and SimpleMove, and along with a MovingFloor under its feet. To put the capsule somewhere else,
// disable this component, set the transform, and enable the component again.
class CharacterController : public Collider {
public:
    // Moves the capsule by `way`, as far as nothing stops it. Gravity is up to the caller. Returns what it touched.
    int Move(Vector3 way);
    // Walks at this speed, in metres a second, for one frame. Gravity is added, and the speed's y is ignored. Returns
    // whether it stands on something.
    bool SimpleMove(Vector3 speed);

    bool IsGrounded() const { return move->touched & Touched::Below; }  // as of the last move
    Vector3 Velocity() const { return move->velocity; }  // metres a second, from what the last move has really covered
    // Stairs and kerbs lift and lower the feet in jerks. An eye that stays behind by this height, in metres, rises and
    // falls evenly.
    float BehindOnStairs() const { return move->behind; }
    // The floor that takes it along, also while it jumps there; null: none.
    MovingFloor* Floor() const { return move->floor.Get(); }

    // Measures in the object's own coordinates.
    Vector3 Center() const { return center; }
    void SetCenter(Vector3 newCenter);
    float Radius() const { return radius; }
    void SetRadius(float newRadius);
    float Height() const { return height; }  // including the round ends
    void SetHeight(float newHeight);

    float stepOffset = 0.3f;  // the highest step that it climbs, metres
    float slopeLimit = 45;    // the steepest slope that it climbs, degrees
    float skinWidth = 0.02f;  // the distance it keeps from everything

    // When off, bodies and other characters pass through it without pushing it. Its own moves still collide.
    bool DetectsCollisions() const { return detectsCollisions; }
    void SetDetectsCollisions(bool on);

    void LateUpdate() override { GoAlong(); }
    void OnDisable() override;

protected:
    detail::Solid MakeSolid(const Place& place, bool hull) const override;

private:
    friend class PhysicsWorld;
    class Walk;
    struct LastMove {
        int touched = Touched::Nothing;
        Vector3 velocity;
        float fallSpeed = 0;  // metres a second, of SimpleMove
        float behind = 0;
        Ref<MovingFloor> floor;
        Pose floorPlace;  // where the character last followed the floor
    };

    void GoAlong();
    void FindFloor(const Body* ground);

    Vector3 center;
    float radius = 0.5f;
    float height = 2;
    bool detectsCollisions = true;
    detail::NotCopied<LastMove> move;
};

}  // namespace engine
