#include "scene/MoveRB.h"

#include "engine/base/Clock.h"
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
    const Vector3 now = body ? body->Position() : transform.Position();
    if (now == target) target = target == start ? end : start;
    const Vector3 next = Vector3::MoveTowards(now, target, Time().Delta() * Speed);
    if (UseRBMovePosition && body)
        body->MoveTo(next);
    else
        transform.SetPosition(next);
}

}  // namespace game
