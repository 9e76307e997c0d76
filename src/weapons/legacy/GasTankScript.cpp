#include "weapons/legacy/GasTankScript.h"

#include "core/Authority.h"
#include "engine/base/World.h"
#include "engine/physics/Body.h"

namespace game::Ombrevo::Kestrune::Legacy {

void GasTankScript::SyncHit(bool byBlast) {
    isHit = true;
    if (byBlast) explosionTimer = 0.05f;
}

void GasTankScript::PhysicsStep() {
    if (!isHit) return;
    explosionTimer -= Time().Delta();
    if (explosionTimer <= 0) return GoOff();
    if (!flies) {
        flies = true;
        const Vector2 across = Random().InUnitCircle() * wobble;
        twist = {across.x, spin, across.y};
        if (jet) jet->SetActive(true);
    }
    if (auto* body = GetComponent<Body>(); body && MovesHere(gameObject)) {
        body->AddForce(transform.Up() * thrust, ForceMode::Acceleration);
        body->AddRelativeTorque(twist, ForceMode::Acceleration);
    }
}

}  // namespace game::Ombrevo::Kestrune::Legacy
