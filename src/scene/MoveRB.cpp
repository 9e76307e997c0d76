#include "scene/MoveRB.h"

#include <cmath>

#include "core/GameStatus.h"
#include "engine/base/Clock.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/Body.h"

namespace game {

void MoveRB::Start() {
    const Transform* parent = transform.Parent();
    start = parent ? parent->TransformPoint(StartPosition) : StartPosition;
    end = parent ? parent->TransformPoint(EndPosition) : EndPosition;
    transform.SetPosition(start);
    target = end;
}

void MoveRB::PhysicsStep() {
    Body* body = GetComponent<Body>();
    const Vector3 next = GameStatus::IsOnline() ? PlaceInRoom() : NextPlace(body);
    if (UseRBMovePosition && body)
        body->MoveTo(next);
    else
        transform.SetPosition(next);
}

Vector3 MoveRB::NextPlace(const Body* body) {
    const Vector3 now = body ? body->Position() : transform.Position();
    if (now == target) target = target == start ? end : start;
    return Vector3::MoveTowards(now, target, Time().Delta() * Speed);
}

// Computes the place from the room's clock, so that it is the same on all devices, also for players who join late.
Vector3 MoveRB::PlaceInRoom() const {
    const double way = Vector3::Distance(start, end);
    if (way == 0) return start;
    const double gone = std::fmod(Realtime().ServerTime() * Speed, 2 * way);
    return Vector3::Lerp(start, end, float((gone < way ? gone : 2 * way - gone) / way));
}

}  // namespace game
