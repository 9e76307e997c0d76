#pragma once

#include "engine/base/Component.h"
#include "engine/nav/NavMesh.h"

namespace engine {

// Walks its object over the navigation mesh to a destination, once a frame before the updates. It keeps to the mesh
// from the moment it is enabled; while there is no mesh near by, it leaves the object alone. When the game moves the
// object, the agent goes along.
class NavAgent : public Component {
public:
    float speed = 3.5f;          // metres a second
    float acceleration = 8;      // metres a second, each second
    float angularSpeed = 120;    // degrees a second
    float stoppingDistance = 0;  // metres before the destination at which it stops
    uint32_t areas = AllNavAreas;
    // When these are off, the agent still walks, but leaves its object alone (see NextPosition).
    bool updatePosition = true;
    bool updateRotation = true;

    bool IsOnMesh() const;

    // Heads for the nearest point of the mesh, or as near to it as a path leads. The path is found within the next
    // frames; the old one is walked until then. Returns false when the agent or the point is off the mesh.
    bool SetDestination(Vector3 point);
    Vector3 Destination() const;  // without a path: the agent's own place
    bool IsPathPending() const { return pending; }
    bool HasPath() const { return !path.corners.empty(); }
    const NavPath& Path() const { return path; }
    void ResetPath();
    // Metres left along the path, seen from above; infinite while the first path is pending, 0 without one.
    float RemainingDistance() const;

    void SetStopped(bool on) { stopped = on; }  // slows down and keeps the path

    Vector3 Velocity() const { return velocity; }
    // Pushes the agent: it starts from this velocity and comes back to its own speed.
    void SetVelocity(Vector3 newVelocity) {
        velocity = newVelocity;
        pushed = true;
    }
    Vector3 NextPosition() const;
    void SetNextPosition(Vector3 position);  // moves along the mesh towards it
    // Puts agent and object there at once and drops the path. Returns false when no mesh is near.
    bool Warp(Vector3 position);

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class NavMesh;

    bool Settle(Vector3 position);
    void FindPath();
    void Walk(float seconds);
    void Turn(float seconds);

    NavMesh::Spot spot;
    Vector3 placed;  // the object's place when the agent last looked; if it differs, the game has moved the object
    Vector3 destination;
    NavPath path;
    size_t nextCorner = 0;
    int meshChanges = 0;  // NavMesh::Changes when the path was found
    bool pending = false;
    bool stopped = false;
    Vector3 velocity;
    bool pushed = false;  // the velocity was given from outside
};

}  // namespace engine
