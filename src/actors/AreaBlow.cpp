#include "actors/AreaBlow.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "catalogue/InteractableGravyObject.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"

namespace game {

std::vector<CombatActorHealth*> ActorsAround(const Transform& place, float reach, float angle, uint32_t layers) {
    std::vector<CombatActorHealth*> actors;
    for (Collider* collider : Physics().OverlapSphere(place.Position(), reach, layers, Triggers::Ignore)) {
        if (collider->transform.IsChildOf(place)) continue;
        const Vector3 way = (collider->transform.Position() - place.Position()).WithY(0);
        // An actor exactly at the limit is included.
        if (angle < 180 && Vector3::Angle(way, place.Forward()) > angle + 0.01f) continue;
        auto* actor = collider->GetComponentInParent<CombatActorHealth>();
        if (actor && !std::ranges::count(actors, actor)) actors.push_back(actor);
    }
    return actors;
}

void KnockAway(Component& actor, Vector3 from, float force) {
    auto* object = actor.GetComponentInParent<InteractableGravyObject>(true);
    if (!object) return;
    const CombatActorBase* struck = object->combatActor.Get();
    const Vector3 way = (struck ? struck->BodyPosition() : actor.transform.Position()) - from;
    object->Push((way.Length() > 0.00001f ? way.Normalized() : Vector3::Zero).WithY(0.5f), force);
}

}  // namespace game
