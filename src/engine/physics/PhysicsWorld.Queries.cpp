#include <algorithm>
#include <cmath>

#include "engine/physics/Native.h"

namespace engine {

using detail::Role;
using detail::RoleOf;
using detail::Solid;
using detail::ToBullet;

namespace {

// Farther than this nothing is found; Bullet's trees cannot search for ever.
constexpr float farthest = 1e6f;

Vector3 Snapped(Vector3 normal) {
    for (int axis = 0; axis < 3; ++axis) {
        Vector3 straight;
        straight[axis] = normal[axis] < 0 ? -1.0f : 1.0f;
        if ((normal - straight).SqrLength() < 1e-8f) return straight;
    }
    return normal;
}

}  // namespace

GameObject& RaycastHit::Object() const { return body ? body->gameObject : collider->gameObject; }

// --- Rays and sweeps ---

bool PhysicsWorld::Native::Meets(Collider& collider, const Ray& ray, float radius, float longest, RaycastHit& hit) {
    return Meets(collider, collider.native->solid, collider.native->Frame(), ray, radius, longest, hit);
}

bool PhysicsWorld::Native::Meets(Collider& collider, const Solid& part, const Pose& frame, const Ray& ray, float radius,
                                 float longest, RaycastHit& hit) {
    if (radius > 0) {
        if (!part.SphereCast(frame, ray, radius, longest, hit.distance, hit.point, hit.normal)) return false;
    } else {
        if (!part.Raycast(frame, ray, longest, hit.distance, hit.normal)) return false;
        hit.point = ray.At(hit.distance);
    }
    hit.normal = Snapped(hit.normal);
    hit.collider = collider;
    if (Body* body = collider.native->body) hit.body = body;
    return true;
}

// A radius of 0 casts a ray.
std::vector<RaycastHit> PhysicsWorld::Native::Cast(Ray ray, float radius, float distance, uint32_t layers,
                                                   bool withTriggers, bool all, const Accept& accept) {
    std::vector<RaycastHit> hits;
    ray.direction = ray.direction.Normalized();
    if (!(distance >= 0) || !ray.origin.IsFinite() || ray.direction.SqrLength() == 0) return hits;
    distance = std::min(distance, farthest);
    Collider* first = nullptr;
    // Looks no further than the nearest hit, plus the slack of the boxes around the colliders.
    float reach = distance;
    VisitAlong(ray, radius, reach, layers, withTriggers, [&](Collider& collider) {
        if (accept && !accept(collider)) return;
        if (all) {
            Bounds way{ray.origin, {}};
            way.Encapsulate(ray.At(distance));
            way.extents += Vector3::One * radius;
            const Collider::Native& own = *collider.native;
            return own.solid.VisitParts(own.Frame(), way, [&](const Solid& part, const Pose& frame) {
                RaycastHit hit;
                if (Meets(collider, part, frame, ray, radius, distance, hit)) hits.push_back(hit);
            });
        }
        RaycastHit hit;
        if (!Meets(collider, ray, radius, first ? hits[0].distance : distance, hit)) return;
        if (first && hit.distance == hits[0].distance && collider.Id() > first->Id()) return;
        first = &collider;
        reach = std::min(distance, hit.distance * 1.0001f + 0.01f);
        hits.assign(1, hit);
    });
    std::sort(hits.begin(), hits.end(), [](const RaycastHit& a, const RaycastHit& b) {
        return a.distance != b.distance ? a.distance < b.distance : a.collider->Id() < b.collider->Id();
    });
    return hits;
}

bool PhysicsWorld::FindsTriggers(Triggers triggers) const {
    return triggers == Triggers::Include || (triggers == Triggers::Usual && queriesFindTriggers);
}

RaycastHit PhysicsWorld::Raycast(const Ray& ray, float distance, uint32_t layers, Triggers triggers) {
    return SphereCast(ray, 0, distance, layers, triggers);
}

RaycastHit PhysicsWorld::Linecast(Vector3 from, Vector3 to, uint32_t layers, Triggers triggers) {
    return Raycast({from, to - from}, Vector3::Distance(from, to), layers, triggers);
}

RaycastHit PhysicsWorld::SphereCast(const Ray& ray, float radius, float distance, uint32_t layers, Triggers triggers) {
    SyncTransforms(layers);
    auto hits = native->Cast(ray, radius, distance, layers, FindsTriggers(triggers), false);
    return hits.empty() ? RaycastHit{} : hits[0];
}

std::vector<RaycastHit> PhysicsWorld::RaycastAll(const Ray& ray, float distance, uint32_t layers, Triggers triggers,
                                                 size_t most) {
    return SphereCastAll(ray, 0, distance, layers, triggers, most);
}

std::vector<RaycastHit> PhysicsWorld::SphereCastAll(const Ray& ray, float radius, float distance, uint32_t layers,
                                                    Triggers triggers, size_t most) {
    SyncTransforms(layers);
    auto hits = native->Cast(ray, radius, distance, layers, FindsTriggers(triggers), true);
    if (hits.size() > most) hits.resize(most);
    return hits;
}

bool PhysicsWorld::Native::IsStoppedBy(const Body::Native& body, Collider& other) {
    btCollisionObject& object = other.native->Object();
    return filter.needBroadphaseCollision(const_cast<btBroadphaseProxy*>(body.rigid.getBroadphaseHandle()),
                                          object.getBroadphaseHandle()) &&
           body.rigid.checkCollideWith(&object) && dispatcher.needsResponse(&body.rigid, &object);
}

// Changes only the speed in this direction, which is out of a wall: a body that is pressed against the wall can still
// be pulled along it and away.
static void SetSpeedAlong(btRigidBody& rigid, Vector3 direction, float speed) {
    const Vector3 velocity = detail::FromBullet(rigid.getLinearVelocity());
    rigid.setLinearVelocity(ToBullet(velocity + direction * (speed - Vector3::Dot(velocity, direction))));
}

// Adds a touch to those of the next step. Bullet looks for contacts only then, when a runner has already moved aside:
// without this, a shot that has reached the runner would slide past.
void PhysicsWorld::Native::NoteMeeting(Collider& own, const RaycastHit& hit, Vector3 velocity) {
    const bool moves = hit.body ? hit.body->IsKinematic() : hit.collider->native->character != nullptr;
    if (!moves || !((HooksFor(own) | HooksFor(*hit.collider)) & collisionHooks)) return;
    AddTouch(own, *hit.collider, 0, nullptr);
    Touch& touch = added.back();
    const float side = touch.a.collider == &own ? 1.0f : -1.0f;
    touch.velocity = velocity * -side;
    touch.points = {{hit.point, hit.normal * side}};
}

float PhysicsWorld::Native::FreePart(Body& body, float seconds) {
    Body::Native& own = *body.native;
    if (own.colliders.empty()) return 1;
    // Tests only a ball inside the body. As long as that stays out of things, contacts push out the rest.
    btVector3 low, high;
    own.rigid.getCollisionShape()->getAabb(btTransform::getIdentity(), low, high);
    const float radius = (high - low)[(high - low).minAxis()] * 0.45f;
    auto accept = [&](Collider& collider) {
        return IsStoppedBy(own, collider) && MayTouch(*own.colliders[0], collider);
    };
    for (int walls = 0; walls < 3; ++walls) {  // a corner has three
        const Vector3 velocity = detail::FromBullet(own.rigid.getLinearVelocity()), way = velocity * seconds;
        const float length = way.Length();
        if (length <= radius) return 1;
        const Ray ray{detail::FromBullet(own.rigid.getCenterOfMassPosition()), way / length};
        const auto hits = Cast(ray, radius, length, AllLayers, false, false, accept);
        if (hits.empty()) return 1;
        const RaycastHit& hit = hits[0];
        const bool isWall = !hit.body || hit.body->IsKinematic();
        if (!isWall || hit.distance > radius * 0.1f) {
            NoteMeeting(*own.colliders[0], hit, velocity);
            return hit.distance / length;
        }
        // The body keeps a hair's breadth off, as rounding errors would lead it in.
        SetSpeedAlong(own.rigid, hit.normal, radius * 0.05f / seconds);
    }
    return 0;
}

// A moving floor is met where it will be in the next step: things would fall through one that rises, and stay behind
// one that goes down.
float PhysicsWorld::Native::FreeFall(Body& body, float seconds) {
    Body::Native& own = *body.native;
    if (own.colliders.empty()) return 1;
    const float radius = own.radius * 0.9f;  // of a ball inside the body, as above
    const Vector3 middle = detail::FromBullet(own.rigid.getCenterOfMassPosition()),
                  velocity = detail::FromBullet(own.rigid.getLinearVelocity());
    Bounds region(middle, Vector3::One * radius);
    region.Encapsulate(Bounds(middle + velocity * seconds, region.extents));
    float free = 1;
    Vector3 out, rise;  // the direction out of the nearest floor, and the velocity of that floor
    const auto meet = [&](Collider& floor) {
        if (!IsStoppedBy(own, floor) || !MayTouch(*own.colliders[0], floor)) return;
        const Body* mover = floor.native->body;
        const Vector3 its = mover ? detail::FromBullet(mover->native->rigid.getLinearVelocity()) : Vector3::Zero,
                      way = (velocity - its) * seconds;
        RaycastHit hit;
        if (!Meets(floor, {middle, way.Normalized()}, radius, way.Length(), hit)) return;
        const float into = Vector3::Dot(velocity, hit.normal), part = hit.distance / way.Length();
        const float there = part + (1 - part) * Vector3::Dot(its, hit.normal) / into;
        if (into >= 0 || there >= free) return;
        free = there;
        out = hit.normal;
        rise = its;
    };
    VisitWithin(region, AllLayers, false, meet, true);
    if (free > 0) return free;
    SetSpeedAlong(own.rigid, out, Vector3::Dot(rise, out));
    return 1;
}

// A thin wall between the bumper and the rest of a vehicle would hold both fast. So the middle of each part has to stay
// out of walls; contacts then push the part back.
float PhysicsWorld::Native::FreePartOfVehicle(Body& vehicle, float seconds) {
    Body::Native& own = *vehicle.native;
    const Vector3 way = detail::FromBullet(own.rigid.getLinearVelocity()) * seconds;
    const float length = way.Length();
    if (length < 0.05f) return 1;  // metres; no wall is as thin
    btVector3 low, high;
    own.rigid.getAabb(low, high);
    Bounds region = Bounds::FromMinMax(detail::FromBullet(low), detail::FromBullet(high));
    region.Encapsulate(Bounds(region.center + way, region.extents));
    float free = length;
    Vector3 out;  // the direction out of the nearest wall
    const auto meet = [&](Collider& wall) {
        const Body* body = wall.native->body;
        if ((body && (body->native->hasWheels || body->native->swept)) || !IsStoppedBy(own, wall)) return;
        if (wall.native->solid.IsSurfaceAwayFrom(wall.native->Frame(), region)) return;
        for (const Collider* part : own.colliders) {
            const Ray ray{(own.ObjectPose() * part->native->solid.Middle()).position, way / length};
            RaycastHit hit;
            if (!MayTouch(*part, wall) || !Meets(wall, ray, 0, free, hit)) continue;
            free = hit.distance;
            out = hit.normal;
        }
    };
    VisitWithin(region, AllLayers, false, meet, true);
    // With its speed into a wall that it lies on, a light vehicle that spins would stand still in the air: in each
    // step, contacts lend it as much speed again. It keeps a centimetre off, as rounding errors would lead it in.
    if (free < 0.001f) SetSpeedAlong(own.rigid, out, 0.01f / seconds);
    return free / length;
}

// --- Overlaps ---

std::vector<Collider*> PhysicsWorld::Native::Overlapping(const Solid& solid, uint32_t layers, bool withTriggers,
                                                         size_t most) {
    physics.SyncTransforms(layers);
    std::vector<Collider*> found;
    if (!solid.pose.position.IsFinite() || most == 0) return found;
    const auto isOlder = [](const Collider* a, const Collider* b) { return a->Id() < b->Id(); };
    VisitWithin(solid.GetBounds({}), layers, withTriggers, [&](Collider& collider) {
        // Thousands may lie there. As the oldest are wanted, younger ones are skipped once there are enough.
        const bool isFull = found.size() == most;
        if (isFull && isOlder(found.front(), &collider)) return;
        if (!detail::Overlap(solid, {}, collider.native->solid, collider.native->Frame())) return;
        if (isFull) {
            std::ranges::pop_heap(found, isOlder);
            found.pop_back();
        }
        found.push_back(&collider);
        if (found.size() == most) std::ranges::make_heap(found, isOlder);
    });
    std::ranges::sort(found, isOlder);
    return found;
}

std::vector<Collider*> PhysicsWorld::OverlapSphere(Vector3 center, float radius, uint32_t layers, Triggers triggers,
                                                   size_t most) {
    Solid sphere;
    sphere.kind = Solid::Kind::Sphere;
    sphere.pose.position = center;
    sphere.radius = radius;
    return native->Overlapping(sphere, layers, FindsTriggers(triggers), most);
}

std::vector<Collider*> PhysicsWorld::OverlapBox(Vector3 center, Vector3 halfExtents, Quaternion rotation,
                                                uint32_t layers, Triggers triggers, size_t most) {
    Solid box;
    box.kind = Solid::Kind::Box;
    box.pose = {center, rotation.Normalized()};
    box.size = halfExtents;
    return native->Overlapping(box, layers, FindsTriggers(triggers), most);
}

std::vector<Collider*> PhysicsWorld::OverlapCapsule(Vector3 from, Vector3 to, float radius, uint32_t layers,
                                                    Triggers triggers, size_t most) {
    Solid capsule;
    capsule.kind = Solid::Kind::Capsule;
    capsule.pose = {(from + to) * 0.5f, Quaternion::FromToRotation(Vector3::Up, to - from)};
    capsule.radius = radius;
    capsule.length = Vector3::Distance(from, to) / 2;
    return native->Overlapping(capsule, layers, FindsTriggers(triggers), most);
}

bool PhysicsWorld::Overlap(const Collider& a, const Pose& poseA, const Collider& b, const Pose& poseB, Vector3& way,
                           float& depth) {
    auto solidAt = [](const Collider& collider, const Pose& pose) {
        return collider.MakeSolid({pose, collider.transform.LossyScale()}, false);
    };
    return detail::Overlap(solidAt(a, poseA), {}, solidAt(b, poseB), {}, way, depth);
}

}  // namespace engine
