#include "weapons/Cone.h"

#include <algorithm>

#include "engine/physics/Collider.h"

namespace game {

std::vector<Hittable*> ActorsInCone(const Transform& body, const std::vector<Collider*>& reached, float angle) {
    std::vector<Hittable*> actors;
    for (const Collider* collider : reached) {
        const Vector3 way = (collider->transform.Position() - body.Position()).WithY(0);
        if (Vector3::Angle(way, body.Forward()) > angle) continue;
        Hittable* actor = Hittable::Above(*collider, Hittable::Kind::Actor);
        if (actor && std::find(actors.begin(), actors.end(), actor) == actors.end()) actors.push_back(actor);
    }
    return actors;
}

}  // namespace game
