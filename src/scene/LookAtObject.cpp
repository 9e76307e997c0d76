#include "scene/LookAtObject.h"

#include "engine/base/Clock.h"

namespace game {

void LookAtObject::Update() {
    if (!target || !target->gameObject.ActiveInHierarchy()) return;
    const Vector3 way = target->Position() + offset - transform.Position();
    if (way.Normalized() != Vector3::Zero)
        transform.SetRotation(
            Quaternion::Slerp(transform.Rotation(), Quaternion::LookRotation(way), rotationSpeed * Time().Delta()));
    transform.SetPosition(
        Vector3::MoveTowards(transform.Position(), target->Position() - moveOffset, moveSpeed * Time().Delta()));
}

}  // namespace game
