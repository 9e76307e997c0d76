#include "weapons/Laser.h"

#include "engine/base/Clock.h"
#include "engine/physics/PhysicsWorld.h"

namespace game {

void Laser::Start() {
    if (!lr) lr = GetComponent<LineRenderer>();
}

void Laser::Update() {
    time += Time().RealDelta();
    if (time > 0.3f) gameObject.SetActive(false);
}

void Laser::LateUpdate() {
    if (!lr) return;
    const Ray way{transform.Position(), transform.Forward()};
    const RaycastHit hit = Physics().Raycast(way, INFINITY, QueryLayers, Triggers::Ignore);
    lr->points = {way.origin, hit ? hit.point : way.At(500)};
}

}  // namespace game
