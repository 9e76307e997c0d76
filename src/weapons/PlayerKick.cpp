#include "weapons/PlayerKick.h"

#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "engine/physics/PhysicsWorld.h"

namespace game {

void PlayerKick::Kick() {
    const Ray ray{transform.Position(), transform.Forward()};
    const uint32_t layers = ~Layer::Mask(Layer::Character, Layer::PlayerParts);
    const RaycastHit hit = Physics().SphereCast(ray, 0.3f, reach, layers, Triggers::Ignore);
    if (!hit) return;
    auto* object = hit.collider->GetComponentInParent<InteractableGravyObject>();
    if (object && object->combatActor)
        object->Push(ray.direction, force);
    else if (hit.body)
        hit.body->AddForceAt(ray.direction * force * 5, hit.point, ForceMode::Impulse);
}

}  // namespace game
