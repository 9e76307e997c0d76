#include "world/WayOut.h"

#include <algorithm>

#include "catalogue/InteractableGravyObject.h"
#include "core/Layers.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/Wheel.h"
#include "online/session/Authority.h"
#include "world/BuildingComponent.h"

namespace game {

bool LiesInSomething(const InteractableGravyObject& thing, Vector3 way) {
    constexpr float deep = 0.02f, uneven = 0.15f;  // metres; a wing is thin, and the ground lifts what stands on it
    for (const Collider* part : thing.GetComponentsInChildren<Collider>()) {
        if (part->IsTrigger() || !part->Enabled()) continue;
        const Bounds bounds = part->GetBounds();
        const Pose place{part->transform.Position() + way, part->transform.Rotation()};
        for (const Collider* other :
             Physics().OverlapBox(bounds.center + way, Vector3::Max(bounds.extents - Vector3::One * deep, {}), {},
                                  QueryLayers & ~Layer::Mask(Layer::Buildings), Triggers::Ignore)) {
            Vector3 out;
            float depth;
            if (!other->transform.IsChildOf(thing.transform) && !Physics().IsCollisionIgnored(*part, *other) &&
                Physics().LayersCollide(part->Layer(), other->Layer()) &&
                Physics().Overlap(*part, place, *other, other->transform.GetPose(), out, depth) &&
                depth > (out.y > 0.7f && !other->GetBody() ? uneven : deep))
                return true;
        }
    }
    // Wheels are no colliders, but a wing between two of them lifts the whole car.
    return std::ranges::any_of(thing.GetComponentsInChildren<Wheel>(), [&](const Wheel* wheel) {
        const Vector3 place = wheel->transform.TransformPoint(wheel->center) + way;
        return std::ranges::any_of(
            Physics().OverlapSphere(place, wheel->radius * 0.7f, QueryLayers, Triggers::Ignore),
            [&](const Collider* met) { return met->GetBody() && !met->transform.IsChildOf(thing.transform); });
    });
}

static bool IsWallOn(Vector3 way, const Transform& thing) {
    const Vector3 from = thing.Position() + Vector3::Up * 0.5f;  // above kerbs
    const auto hits = Physics().RaycastAll({from, way}, way.Length(), QueryLayers, Triggers::Ignore);
    return std::ranges::any_of(hits, [](const RaycastHit& hit) { return !hit.body || hit.body->IsKinematic(); });
}

void LetOut(InteractableGravyObject& thing) {
    constexpr float reach = 5, step = 0.1f;  // metres
    constexpr int sides = 8;
    const bool isFixed = std::ranges::all_of(thing.GetComponentsInChildren<Body>(), &Body::IsKinematic) ||
                         thing.GetComponent<BuildingComponent>();
    if (isFixed || !MovesHere(thing.gameObject) || !LiesInSomething(thing, {})) return;
    for (float far = step; far < reach; far += step)
        for (int i = 0; i <= 2 * sides; ++i) {
            const Vector3 level = Quaternion::Euler(0, 360.0f / sides * float(i), 0) * Vector3::Forward;
            const float rise = i < sides ? 0 : 0.35f;  // as meadows do
            const Vector3 way = (i < 2 * sides ? level + Vector3::Up * rise : Vector3::Up / 2) * far;
            if (!LiesInSomething(thing, way) && !IsWallOn(way, thing.transform))
                return thing.transform.SetPosition(thing.transform.Position() + way);
        }
}

}  // namespace game
