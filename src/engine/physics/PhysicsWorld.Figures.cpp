#include <optional>

#include "engine/physics/Native.h"

namespace engine {

using detail::BoxOf;
using detail::Figure;
using detail::Largest;
using detail::ToBullet;

bool PhysicsWorld::Native::Measure(Figure& figure) {
    const Transform& first = figure.First();
    const float size = Largest(first.LossyScale());
    bool isKnown = true;
    figure.reach = 0;
    for (const Body* limb : figure.limbs) {
        float reach = limb->native->reach, scale = size;
        for (const Transform* up = &limb->transform; up && up != &first; up = up->Parent()) {
            const float own = Largest(up->LocalScale());
            reach = up->LocalPosition().Length() + own * reach;
            scale *= own;
        }
        figure.reach = std::max(figure.reach, reach);
        isKnown &= std::abs(scale - Largest(limb->native->scale)) <= 0.001f * scale;
    }
    return isKnown;
}

// --- The limbs of a figure ---

void PhysicsWorld::Native::JoinFigure(Body& limb) {
    LeaveFigure(limb);
    if (!limb.native->nested) return;
    Body* first = &limb;
    for (const GameObject* up = limb.gameObject.Parent(); up; up = up->Parent())
        if (Body* above = up->GetComponent<Body>(); above && above->native && above->native->nested) first = above;
    auto& figure = first->native->figure;
    if (!figure) {
        figure = std::make_shared<Figure>();
        figure->limbs.push_back(first);
    }
    if (first == &limb) return;
    limb.native->figure = figure;
    figure->limbs.push_back(&limb);
}

void PhysicsWorld::Native::LeaveFigure(Body& limb) {
    CatchUp(limb);
    const auto figure = std::exchange(limb.native->figure, nullptr);
    if (!figure) return;
    const bool isFirst = figure->limbs.front() == &limb;
    std::erase(figure->limbs, &limb);
    if (!isFirst) return;
    // Without the first limb, which is above all others, the physics is told about each limb by itself.
    std::erase(late, figure.get());
    for (Body* other : figure->limbs) {
        CatchUp(*other);
        other->native->figure.reset();
    }
}

// --- Poses that the physics doesn't know yet ---

bool PhysicsWorld::Native::MayDeferPose(const Body& limb) {
    const Body::Native& own = *limb.native;
    return own.figure && limb.kinematic && !own.moving && own.followers.empty() && own.pendingSlot < 0;
}

void PhysicsWorld::Native::DeferPose(Body& limb) {
    Figure& figure = *limb.native->figure;
    limb.transform.ReportMoves(false);
    limb.native->late = true;
    if (!std::exchange(figure.late, true)) {
        late.push_back(&figure);
        Measure(figure);
        figure.known = {figure.limbs.front()->native->ObjectPose().position, {}};
        figure.layers = 0;
        for (const Body* each : figure.limbs)
            if (const btBroadphaseProxy* proxy = each->native->rigid.getBroadphaseHandle())
                figure.known.Encapsulate(BoxOf(*proxy));
    }
    if (const btBroadphaseProxy* proxy = limb.native->rigid.getBroadphaseHandle())
        figure.layers |= uint32_t(proxy->m_collisionFilterGroup);
    lateLayers |= figure.layers;
}

void PhysicsWorld::Native::CatchUp(Body& limb) {
    if (!std::exchange(limb.native->late, false)) return;
    limb.transform.ReportMoves(true);
    TransformMoved(limb.transform, false);
}

void PhysicsWorld::Native::CatchUp(Figure& figure) {
    figure.late = false;
    for (Body* limb : figure.limbs) CatchUp(*limb);
}

// `distance` tells how far from the query a point is.
template <class Distance>
std::vector<Collider*> PhysicsWorld::Native::LateNear(uint32_t layers, Distance distance) const {
    std::vector<Collider*> found;
    for (const Figure* figure : late) {
        // A little more than the reach, as animation may have moved the limbs apart since it was measured.
        if (!(figure->layers & layers) || distance(figure->First().Position()) > 1.2f * figure->Reach()) continue;
        for (const Body* limb : figure->limbs) {
            const Body::Native& own = *limb->native;
            const Transform& place = limb->transform;
            if (!own.late || distance(place.Position()) > own.reach * Largest(place.LossyScale())) continue;
            for (Collider* collider : own.colliders)
                if (layers >> collider->Layer() & 1) found.push_back(collider);
        }
    }
    return found;
}

std::vector<Collider*> PhysicsWorld::Native::LateAlong(const Ray& ray, float radius, float distance,
                                                       uint32_t layers) const {
    return LateNear(layers, [&](Vector3 point) {
        const float along = std::clamp(Vector3::Dot(point - ray.origin, ray.direction), 0.0f, distance);
        return Vector3::Distance(point, ray.At(along)) - radius;
    });
}

std::vector<Collider*> PhysicsWorld::Native::LateWithin(const Bounds& bounds, uint32_t layers) const {
    return LateNear(layers, [&](Vector3 point) { return Vector3::Distance(point, bounds.ClosestPoint(point)); });
}

// Updates the late figures that something may touch, either where their limbs are now or where the physics still has
// them.
void PhysicsWorld::Native::CatchUpWhereTheyTouch() {
    const auto boxRound = [](const Figure& figure) {
        Bounds box{figure.First().Position(), {}};
        for (const Body* limb : figure.limbs) {
            const Transform& place = limb->transform;
            box.Encapsulate({place.Position(), Vector3::One * (limb->native->reach * Largest(place.LossyScale()))});
        }
        return box;
    };
    // The margin lets things that arrive in this step meet the limbs where they are.
    const auto withMargin = [](const Bounds& box) {
        const Vector3 margin = Vector3::One * 0.15f;
        return btDbvtVolume::FromMM(ToBullet(box.Min() - margin), ToBullet(box.Max() + margin));
    };
    lateLayers = 0;
    std::erase_if(late, [&](Figure* figure) {
        const bool hasGrown = !Measure(*figure);
        const btDbvtVolume known = withMargin(figure->known),
                           about = withMargin({figure->First().Position(), Vector3::One * figure->Reach()});
        std::optional<btDbvtVolume> now;  // only the few figures that have something near them are worth a closer look
        const auto isNear = [&](const btDbvtVolume& box) { return Intersect(box, known) || Intersect(box, about); };
        const auto touches = [&](const btDbvtVolume& box) {
            if (Intersect(box, known)) return true;
            if (!now) now = withMargin(boxRound(*figure));
            return Intersect(box, *now);
        };
        if (hasGrown || broadphase.HasLoose(Partners(figure->layers), isNear, touches)) {
            CatchUp(*figure);
            return true;
        }
        lateLayers |= figure->layers;
        return false;
    });
    MakeShapes();
}

}  // namespace engine
