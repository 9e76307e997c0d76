#include "weapons/legacy/Blast.h"

#include <algorithm>

#include "core/Ground.h"
#include "core/Hit.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"

namespace game::Ombrevo::Kestrune::Legacy {

void Blast(Vector3 center, float radius, float force, float lift) {
    std::vector<Body*> pushed;
    for (Collider* reached : Physics().OverlapSphere(center, radius)) {
        Body* body = force != 0 && reached->Tag() != "Player" ? reached->GetBody() : nullptr;
        if (!body || std::ranges::find(pushed, body) != pushed.end()) continue;
        pushed.push_back(body);
        constexpr float usualStep = 0.02f, fastest = 15;  // seconds; metres a second
        const Vector3 before = body->Velocity();
        body->AddExplosionForce(force * usualStep, center, radius, lift, ForceMode::Impulse);
        // A light thing would fly out of sight.
        if (const Vector3 gained = body->Velocity() - before; gained.Length() > fastest)
            body->SetVelocity(before + gained.Normalized() * fastest);
    }
    Shockwave wave;
    wave.center = center;
    wave.radius = radius;
    wave.Push(Hittable::Kind::Fragile);
}

void PlaceOnGround(const Ref<GameObject>& effect, Vector3 above) {
    if (!effect) return;
    for (const RaycastHit& hit : Physics().RaycastAll({above, Vector3::Down}, 50, GroundLayers, Triggers::Ignore)) {
        if (hit.body && !hit.body->IsKinematic()) continue;  // the blast throws it away
        Instantiate(*effect, hit.point, Quaternion::FromToRotation(Vector3::Up, hit.normal));
        return;
    }
}

}  // namespace game::Ombrevo::Kestrune::Legacy
