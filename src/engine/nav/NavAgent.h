#pragma once

#include "engine/base/Component.h"
#include "engine/nav/NavMesh.h"

namespace engine {

// Walks its object over the navigation mesh to a destination, once a frame before the updates. It keeps to the mesh
// from the moment it is enabled; where there is none near, it changes nothing until there is. Whoever moves the object
// by hand moves the agent with it.
class NavAgent : public Component {
public:
    float speed = 3.5f;          // metres a second
    float acceleration = 8;      // metres a second, each second
    float angularSpeed = 120;    // degrees a second
    float stoppingDistance = 0;  // it stops this far before the destination
    uint32_t areas = AllNavAreas;
    // Off: the agent still walks, but leaves its object alone (see NextPosition).
    bool updatePosition = true;
    bool updateRotation = true;

    bool IsOnMesh() const;

    // Heads for the nearest point of the mesh, or as near as a way leads. The way is found within the next frames; the
    // old one is walked until then. Answers false when the agent or the point is off the mesh.
    bool SetDestination(Vector3 point);
    Vector3 Destination() const;  // without one: where it stands
    bool IsPathPending() const { return pending; }
    bool HasPath() const { return !path.corners.empty(); }
    const NavPath& Path() const { return path; }
    void ResetPath();
    // Along the path; infinite while the first one is pending, 0 without one.
    float RemainingDistance() const;

    void SetStopped(bool on) { stopped = on; }  // slows down and keeps the path

    Vector3 Velocity() const { return velocity; }
    // From here it comes back to its own speed.
    void SetVelocity(Vector3 newVelocity) {
        velocity = newVelocity;
        pushed = true;
    }
    Vector3 NextPosition() const;
    void SetNextPosition(Vector3 position);  // moves along the mesh towards it
    // Puts agent and object there at once and drops the path. Answers false when no mesh is near.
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
    Vector3 placed;  // where the object was put last
    Vector3 destination;
    NavPath path;
    size_t nextCorner = 0;
    int meshChanges = 0;  // when the path was found
    bool pending = false;
    bool stopped = false;
    Vector3 velocity;
    bool pushed = false;  // the velocity was given from outside
};

}  // namespace engine
