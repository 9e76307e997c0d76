#include "weapons/legacy/Blast.h"

#include <algorithm>

#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "weapons/legacy/GasTankScript.h"

namespace game::Ombrevo::Kestrune::Legacy {

void Blast(Vector3 center, float radius, float force, float lift) {
    std::vector<Body*> pushed;
    for (Collider* reached : Physics().OverlapSphere(center, radius)) {
        Body* body = force != 0 && reached->Tag() != "Player" ? reached->GetBody() : nullptr;
        if (body && std::ranges::find(pushed, body) == pushed.end()) {
            pushed.push_back(body);
            body->AddExplosionForce(force, center, radius, lift);
        }
        auto* thing = reached->GetComponentInParent<RangeThing>();
        if (!thing) continue;
        thing->isHit = true;
        if (auto* tank = thing->GetComponent<GasTankScript>()) tank->explosionTimer = 0.05f;  // it does not fly off
    }
}

void PlaceOnGround(const Ref<GameObject>& effect, Vector3 above) {
    if (!effect) return;
    const auto ground = Physics().Raycast({above, Vector3::Down}, 50, QueryLayers, Triggers::Ignore);
    if (ground) Instantiate(*effect, ground.point, Quaternion::FromToRotation(Vector3::Up, ground.normal));
}

}  // namespace game::Ombrevo::Kestrune::Legacy
