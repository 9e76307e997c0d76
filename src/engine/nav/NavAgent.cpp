#include "engine/nav/NavAgent.h"

#include <algorithm>
#include <cmath>

namespace engine {

void NavAgent::OnEnable() {
    Navigation().Add(*this);
    Settle(transform.Position());
}

void NavAgent::OnDisable() {
    Navigation().Remove(*this);
    spot = {};
    velocity = {};
    ResetPath();
}

bool NavAgent::IsOnMesh() const { return spot.polygon != 0; }
Vector3 NavAgent::NextPosition() const { return IsOnMesh() ? spot.position : transform.Position(); }

// Puts the agent on the mesh near this point. Returns false when there is none.
bool NavAgent::Settle(Vector3 position) {
    constexpr Vector3 reach{1, 2, 1};
    placed = transform.Position();
    spot = Navigation().FindSpot(position, reach, areas);
    return IsOnMesh();
}

bool NavAgent::Warp(Vector3 position) {
    ResetPath();
    velocity = {};
    if (!Settle(position)) return false;
    transform.SetPosition(spot.position);
    placed = spot.position;
    return true;
}

void NavAgent::SetNextPosition(Vector3 position) {
    if (!IsOnMesh()) return;
    spot = Navigation().Slide(spot, position, areas);
    if (updatePosition) {
        transform.SetPosition(spot.position);
        placed = spot.position;
    }
}

// --- Paths ---

bool NavAgent::SetDestination(Vector3 point) {
    if (!IsOnMesh()) return false;
    const auto isThere = [&](Vector3 place) {
        return (HasPath() || pending) && Vector3::Distance(place, destination) < 0.05f;
    };
    if (isThere(point)) return true;
    const auto target = Navigation().Nearest(point, 10, areas);
    if (!target) return false;
    if (isThere(*target)) return true;
    destination = *target;
    pending = true;
    return true;
}

Vector3 NavAgent::Destination() const { return HasPath() || pending ? destination : NextPosition(); }

void NavAgent::ResetPath() {
    path = {};
    pending = false;
}

float NavAgent::RemainingDistance() const {
    if (!HasPath()) return pending ? INFINITY : 0;
    // Seen from above: on slopes the heights of corners are rough, and the agent would never arrive.
    float distance = (path.corners[nextCorner] - spot.position).WithY(0).Length();
    for (size_t i = nextCorner + 1; i < path.corners.size(); ++i)
        distance += (path.corners[i] - path.corners[i - 1]).WithY(0).Length();
    return distance;
}

void NavAgent::FindPath() {
    pending = false;
    path = Navigation().FindPath(spot.position, destination, areas);
    meshChanges = Navigation().Changes();
    // An agent that waits where its way is closed keeps the path, and goes on once the way is open.
    if (path.corners.size() < 2 && path.status != PathStatus::Partial) path = {};
    nextCorner = path.corners.size() < 2 ? 0 : 1;
}

// --- Walking ---

void NavAgent::Walk(float seconds) {
    NavMesh& mesh = Navigation();
    if (!mesh.IsBegun()) {
        spot = {};
        return;
    }
    if (updatePosition && !(transform.Position() == placed)) Settle(transform.Position());
    if (!mesh.Holds(spot, areas) && !Settle(transform.Position())) return;
    if (pending || (HasPath() && meshChanges != mesh.Changes())) FindPath();

    Vector3 wanted;
    float fastest = INFINITY;
    if (HasPath() && !stopped) {
        // A corner counts as passed once the agent has reached it or gone by it. Any sooner, and a wall may still be in
        // the way to the next one.
        while (nextCorner + 1 < path.corners.size()) {
            const Vector3 corner = path.corners[nextCorner].WithY(0), here = spot.position.WithY(0);
            const Vector3 leg = corner - path.corners[nextCorner - 1].WithY(0);
            if (Vector3::Distance(corner, here) > 0.01f && Vector3::Dot(corner - here, leg) > 0) break;
            ++nextCorner;
        }
        // Slow enough to come to a stand at the end.
        const float left = std::max(0.0f, RemainingDistance() - stoppingDistance);
        fastest = std::min(std::sqrt(2 * acceleration * left), left / std::max(seconds, 1e-4f));
        const Vector3 way = (path.corners[nextCorner] - spot.position).WithY(0).Normalized();
        wanted = way * std::min(speed, fastest);
    }
    velocity = Vector3::MoveTowards(velocity, wanted, acceleration * seconds);
    pushed = pushed && !(velocity == wanted);
    if (!pushed) velocity = Vector3::ClampLength(velocity, fastest);
    if (velocity.SqrLength() < 1e-6f) {
        velocity = {};
        return;
    }
    const Vector3 before = spot.position;
    spot = mesh.Slide(spot, before + velocity * seconds, areas);
    const Vector3 moved = (spot.position - before).WithY(0);
    // The agent may have been pushed aside, so that an edge now bars the way to its next corner.
    if (HasPath() && moved.Length() < velocity.Length() * seconds * 0.05f) pending = true;
    if (moved.Length() < velocity.Length() * seconds * 0.99f) velocity = moved / seconds;  // an edge held it up
    if (updateRotation) Turn(seconds);
    if (updatePosition) {
        transform.SetPosition(spot.position);
        placed = spot.position;
    }
}

void NavAgent::Turn(float seconds) {
    const Vector3 way = velocity.WithY(0);
    if (way.Length() < std::max(speed * 0.15f, 0.05f)) return;  // an agent that is jostled on the spot doesn't turn
    transform.SetRotation(
        Quaternion::RotateTowards(transform.Rotation(), Quaternion::LookRotation(way), angularSpeed * seconds));
}

}  // namespace engine
