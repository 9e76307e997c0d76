#pragma once

#include "engine/base/Component.h"
#include "engine/nav/NavMesh.h"

namespace engine {

// Walks an object over the navigation mesh to a destination, once a frame before the updates. It stands on the mesh
// from the moment it is enabled, if there is one near; without a mesh under it, it waits and changes nothing.
class NavAgent : public Component {
public:
    float speed = 3.5f;          // metres a second
    float acceleration = 8;      // metres a second, each second
    float angularSpeed = 120;    // degrees a second
    float stoppingDistance = 0;  // stops this far before the destination
    uint32_t areas = AllNavAreas;
    // Off: the agent still walks, but leaves its object where it is (see NextPosition).
    bool updatePosition = true;
    bool updateRotation = true;

    bool IsOnMesh() const { return onMesh; }

    // The nearest point of the mesh is taken. The path is found within the next frames; the old one is walked until
    // then. Answers false when the agent or the point is off the mesh.
    bool SetDestination(Vector3 point);
    Vector3 Destination() const;  // the own position when there is none
    bool IsPathPending() const;
    bool HasPath() const;
    const NavPath& Path() const;
    void ResetPath();
    float RemainingDistance() const;  // along the path; infinite while the first path is pending

    bool IsStopped() const { return stopped; }
    void SetStopped(bool on) { stopped = on; }  // keeps the path

    Vector3 Velocity() const { return velocity; }
    void SetVelocity(Vector3 newVelocity) { velocity = newVelocity; }
    Vector3 NextPosition() const;
    void SetNextPosition(Vector3 position);  // moves along the mesh towards it
    // Puts agent and object there at once and drops the path. Answers false when no mesh is near.
    bool Warp(Vector3 position);

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class NavMesh;

    bool onMesh = false;
    bool stopped = false;
    Vector3 velocity;
};

}  // namespace engine
