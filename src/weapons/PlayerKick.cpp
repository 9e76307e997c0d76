#include "weapons/PlayerKick.h"

#include "core/Hit.h"
#include "core/Layers.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"

namespace game {

void PlayerKick::Kick() {
    const Ray ray{transform.Position(), transform.Forward()};
    const uint32_t layers = ~Layer::Mask(Layer::Character, Layer::PlayerParts);
    const RaycastHit hit = Physics().SphereCast(ray, 0.3f, reach, layers, Triggers::Ignore);
    if (!hit) return;
    if (Hittable* actor = Hittable::Above(*hit.collider, Hittable::Kind::Actor)) {
        Hit kick;
        kick.push = ray.direction * force;
        kick.by = this;
        actor->TakeHit(kick);
    } else if (hit.body) {
        hit.body->AddForceAt(ray.direction * force * 5, hit.point, ForceMode::Impulse);
    }
}

}  // namespace game
