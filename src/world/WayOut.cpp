#include "world/WayOut.h"

#include <algorithm>
#include <optional>

#include "catalogue/InteractableGravyObject.h"
#include "core/Authority.h"
#include "core/Layers.h"
#include "engine/physics/HingeJoint.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/Wheel.h"
#include "world/BuildingComponent.h"

namespace game {

namespace {

constexpr float deep = 0.02f;  // metres; a small limit, as the wings of cars are thin

// A part of a thing, and another collider that it overlaps with.
struct Clash {
    const Collider *part, *other;

    // Whether the two still overlap if the thing is moved by `way`.
    bool Remains(Vector3 way) const {
        constexpr float uneven = 0.15f;  // metres; uneven ground lifts the things that stand on it
        const Pose place{part->transform.Position() + way, part->transform.Rotation()};
        Vector3 out;
        float depth;
        if (!Physics().Overlap(*part, place, *other, other->transform.GetPose(), out, depth)) return false;
        if (other->GetBody()) return depth > deep;
        // A ceiling may be too low for the thing. That doesn't count, unless the thing is lifted into the ceiling.
        const Transform& foot = part->GetBody() ? part->GetBody()->transform : part->transform;
        const float underside = part->GetBounds().Max().y - depth - foot.Position().y;
        if (out.y < -0.7f && underside > 1 && way.y < 0.5f) return false;
        return depth > (out.y > 0.7f ? uneven : deep);
    }
};

bool IsPlayer(const Collider& met) { return Layer::Mask(met.Layer()) & Layer::Mask(Layer::Character, Layer::Local); }

// Whether this is a wall, a door or something else that a thing can't push aside.
bool IsWall(const Collider& met) {
    const Body* body = met.GetBody();
    return !IsPlayer(met) && (!body || body->IsKinematic() || body->GetComponent<HingeJoint>());
}

// `amongWalls`: only walls count.
std::optional<Clash> FindClash(const InteractableGravyObject& thing, Vector3 way, bool amongWalls = false) {
    for (const Collider* part : thing.GetComponentsInChildren<Collider>()) {
        if (part->IsTrigger() || !part->Enabled()) continue;
        const Bounds bounds = part->GetBounds();
        for (const Collider* other :
             Physics().OverlapBox(bounds.center + way, Vector3::Max(bounds.extents - Vector3::One * deep, {}), {},
                                  ~Layer::Mask(Layer::Buildings), Triggers::Ignore)) {  // also the map's border
            if (amongWalls && !IsWall(*other)) continue;
            const Clash clash{part, other};
            if (!other->transform.IsChildOf(thing.transform) && !Physics().IsCollisionIgnored(*part, *other) &&
                Physics().LayersCollide(part->Layer(), other->Layer()) && clash.Remains(way))
                return clash;
        }
    }
    return {};
}

// Whether a wheel overlaps with another car. Wheels have no colliders, but a wing between two of them lifts the whole
// car. Floors don't count, as wheels stand on them.
bool IsWingAtWheel(const InteractableGravyObject& thing, Vector3 way) {
    return std::ranges::any_of(thing.GetComponentsInChildren<Wheel>(), [&](const Wheel* wheel) {
        const Vector3 place = wheel->transform.TransformPoint(wheel->center) + way;
        return std::ranges::any_of(Physics().OverlapSphere(place, wheel->radius * 0.7f, QueryLayers, Triggers::Ignore),
                                   [&](const Collider* met) {
                                       return met->GetBody() && !met->transform.IsChildOf(thing.transform) &&
                                              !met->GetComponentInParent<BuildingComponent>();
                                   });
    });
}

// How many metres a thing can be moved in a direction before it meets a wall, a door or, unless `amongWalls`, a player.
float FindWall(const Ray& way, float reach, bool amongWalls) {
    for (const RaycastHit& hit : Physics().RaycastAll(way, reach, QueryLayers, Triggers::Ignore))
        if (IsWall(*hit.collider) || (!amongWalls && IsPlayer(*hit.collider))) return hit.distance;
    return reach;
}

// Returns the shortest way to a place where the thing overlaps with nothing, or `amongWalls` with no wall.
std::optional<Vector3> FindWayOut(const InteractableGravyObject& thing, bool amongWalls) {
    const int sides = amongWalls ? 32 : 8;                                 // in a small room there may be few places
    constexpr float reach = 6, highest = 2.5f, step = 0.1f;                // metres; the tops of walls are out of reach
    const Vector3 from = thing.transform.Position() + Vector3::Up * 0.5f;  // above kerbs
    float height = 0;
    for (const Collider* part : thing.GetComponentsInChildren<Collider>())
        if (!part->IsTrigger()) height = std::max(height, part->GetBounds().Max().y - from.y);
    float shortest = reach;
    std::optional<Vector3> out;
    for (int i = 0; i <= 2 * sides; ++i) {
        const Vector3 level = Quaternion::Euler(0, 360.0f / sides * float(i), 0) * Vector3::Forward;
        const float rise = i < sides ? 0 : 0.35f;  // a rise like that of meadows
        const bool isUp = i == 2 * sides;
        // Halved, so that a place beside is preferred to one on top.
        const Vector3 direction = isUp ? Vector3::Up / 2 : level + Vector3::Up * rise;
        const float ahead = isUp ? height : 0;  // the thing's top must stay below the ceiling
        const float free =
            FindWall({from, direction.Normalized()}, (isUp ? highest : reach) + ahead, amongWalls) - ahead;
        const float end = std::min(shortest, free / direction.Length());
        std::optional<Clash> clash;  // kept, as a step farther it is mostly still the same
        for (float far = step; far < end; far += std::max(step, far / 12)) {
            const Vector3 way = direction * far;
            if (clash && clash->Remains(way)) continue;
            clash = FindClash(thing, way, amongWalls);
            if (isUp && clash && IsPlayer(*clash->other)) break;  // not onto a player's head
            if (clash || IsWingAtWheel(thing, way)) continue;
            shortest = far;
            out = way;
            break;
        }
    }
    return out;
}

}  // namespace

bool LiesInSomething(const InteractableGravyObject& thing, Vector3 way) {
    return FindClash(thing, way) || IsWingAtWheel(thing, way);
}

bool LetOut(InteractableGravyObject& thing) {
    const bool isFixed = std::ranges::all_of(thing.GetComponentsInChildren<Body>(), &Body::IsKinematic) ||
                         thing.GetComponent<BuildingComponent>();
    if (isFixed || !MovesHere(thing.gameObject) || !LiesInSomething(thing, {})) return true;
    auto out = FindWayOut(thing, false);
    if (!out) {
        // Heavier things than furniture, such as cars and containers, stand as they are: no wall throws them out. All
        // others push players and things aside, but no walls.
        constexpr float heavy = 400;  // kilograms
        if (thing.defaultmass > heavy || !FindClash(thing, {}, true)) return true;
        out = FindWayOut(thing, true);
    }
    if (out) thing.transform.SetPosition(thing.transform.Position() + *out);
    return out.has_value();
}

std::vector<InteractableGravyObject*> FindThingsIn(const GameObject& object, float margin) {
    std::vector<InteractableGravyObject*> things;
    for (const Collider* part : object.GetComponentsInChildren<Collider>()) {
        if (part->IsTrigger() || !part->Enabled()) continue;
        const Bounds bounds = part->GetBounds();
        for (const Collider* met : Physics().OverlapBox(bounds.center, bounds.extents + Vector3::One * margin, {},
                                                        QueryLayers, Triggers::Ignore)) {
            auto* thing = met->GetComponentInParent<InteractableGravyObject>();
            if (thing && &thing->gameObject != &object && !std::ranges::count(things, thing)) things.push_back(thing);
        }
    }
    return things;
}

}  // namespace game
