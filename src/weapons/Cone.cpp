#include "weapons/Cone.h"

#include <algorithm>

#include "actors/CombatActorBase.h"
#include "engine/physics/Collider.h"

namespace game {

std::vector<CombatActorBase*> ActorsInCone(const Transform& body, const std::vector<Collider*>& reached, float angle) {
    std::vector<CombatActorBase*> actors;
    for (const Collider* collider : reached) {
        const Vector3 way = (collider->transform.Position() - body.Position()).WithY(0);
        if (Vector3::Angle(way, body.Forward()) > angle) continue;
        auto* actor = collider->GetComponentInParent<CombatActorBase>();
        if (actor && std::find(actors.begin(), actors.end(), actor) == actors.end()) actors.push_back(actor);
    }
    return actors;
}

}  // namespace game
