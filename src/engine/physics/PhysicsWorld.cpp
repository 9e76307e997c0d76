#include "engine/physics/PhysicsWorld.h"

#include <algorithm>
#include <cmath>
#include <cstddef>
#include <cstdlib>

#include "engine/physics/Joint.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/Native.h"
#include "engine/physics/Rope.h"
#include "engine/physics/Wheel.h"

namespace engine {

using detail::FromBullet;
using detail::Role;
using detail::RoleOf;
using detail::ToBullet;

// Lets Bullet use malloc, whose blocks are already aligned. Bullet would add 23 bytes to each block to align it itself,
// and a city has a hundred thousand small ones.
[[maybe_unused]] static const bool blocksArePlain = [] {
    btAlignedAllocSetCustomAligned(
        [](size_t size, int alignment) {
            const size_t to = size_t(alignment);
            return to <= alignof(std::max_align_t) ? std::malloc(size)
                                                   : std::aligned_alloc(to, (size + to - 1) / to * to);
        },
        std::free);
    return true;
}();

PhysicsWorld& Physics() { return World::Current().Module<PhysicsWorld>(); }

PhysicsWorld::PhysicsWorld() {
    std::fill(std::begin(layerMatrix), std::end(layerMatrix), AllLayers);
    native = std::make_unique<Native>(*this);
}
PhysicsWorld::~PhysicsWorld() = default;

void PhysicsWorld::SetGravity(Vector3 acceleration) {
    gravity = acceleration;
    SyncTransforms();
    native->dynamics.TakeGravity();
}

// --- Objects ---

void PhysicsWorld::Native::Add(Body& body) {
    body.native = std::make_unique<Body::Native>(physics, nothing);
    Body::Native& own = *body.native;
    own.rigid.setUserPointer(&body);
    own.rigid.setUserIndex(int(Role::Shape));
    own.rigid.setFlags(own.rigid.getFlags() | BT_DISABLE_WORLD_GRAVITY);
    own.rigid.setDamping(0, 0);  // drag is applied by Dynamics
    own.SetRestless();
    own.leavesUntil = steps + 2;  // by then the physics has found the bodies into which it was put
    body.transform.LocalToWorld();
    body.transform.ReportMoves(true);
    Teleport(body);
    bodies.Add(body, own.pendingSlot);
    // Colliders that were scenery, or part of a body above, may be this one's now.
    for (Collider* collider : body.GetComponentsInChildren<Collider>(true)) collider->ShapeChanged();
    FindNested(body);
    for (Body* below : body.GetComponentsInChildren<Body>(true))
        if (below != &body && below->native) FindNested(*below);
}

void PhysicsWorld::Native::Remove(Body& body) {
    LeaveFigure(body);
    Body::Native& own = *body.native;
    bodies.Remove(own.pendingSlot);
    TakeOut(own.rigid);
    for (auto* parts : {&own.colliders, &own.followers}) {
        for (Collider* collider : *parts) {
            collider->native->body = nullptr;
            collider->ShapeChanged();
        }
    }
    std::erase(moving, &body);
    std::erase(swept, &body);
    std::erase(gliding, &body);
    std::erase(nested, &body);
    for (Joint* joint : joints) joint->Forget(own.rigid);
    for (Rope* rope : ropes) rope->Forget(own.rigid);
    body.native.reset();
}

void PhysicsWorld::Native::KindChanged(Body& body) {
    CatchUp(body);
    TakePose(body);  // before the physics may decide where the body is
    Body::Native& own = *body.native;
    if (own.moving) std::erase(moving, &body);
    if (own.swept) std::erase(swept, &body);
    own.moving = own.swept = false;
    own.pushing.setZero();
    own.rigid.setLinearVelocity({0, 0, 0});
    own.rigid.setAngularVelocity({0, 0, 0});
    own.rigid.clearForces();
    bodies.Add(body, own.pendingSlot);
    ListNested(body);
    for (Collider* collider : own.colliders)
        if (collider->Type().Cast<MeshCollider>(*collider)) collider->ShapeChanged();
}

// Notes whether the body is below another one's object. It is then written after the upper one, whose move takes it
// along.
void PhysicsWorld::Native::FindNested(Body& body) {
    const GameObject* parent = body.gameObject.Parent();
    const bool below = parent && parent->GetComponentInParent<Body>(true);
    if (std::exchange(body.native->listed, false)) std::erase(nested, &body);
    body.native->nested = below;
    ListNested(body);
    JoinFigure(body);
}

void PhysicsWorld::Native::ListNested(Body& body) {
    Body::Native& own = *body.native;
    if (!own.nested || own.listed || (body.kinematic && !own.moving)) return;
    own.listed = true;
    nested.push_back(&body);
    nestedSorted = false;
}

Pose& PhysicsWorld::Native::StartMoving(Body& body) {
    if (!body.native->moving) {
        body.native->moving = true;
        body.native->target = body.native->ObjectPose();
        moving.push_back(&body);
        ListNested(body);
    }
    return body.native->target;
}

uint32_t PhysicsWorld::Native::Partners(uint32_t layers) const {
    uint32_t partners = 0;
    for (int layer = 0; layer < 32; ++layer)
        if (layers >> layer & 1) partners |= physics.layerMatrix[layer];
    return partners;
}

uint32_t PhysicsWorld::Native::Partners(const btCollisionObject& object, uint32_t layers) const {
    const bool isTrigger = RoleOf(object) == Role::Trigger;
    return Partners(layers) & (isTrigger ? static_cast<const Collider*>(object.getUserPointer())->noticed : AllLayers);
}

void PhysicsWorld::Native::Insert(btCollisionObject& object, uint32_t layers) {
    const int partners = int(Partners(object, layers));
    if (btRigidBody* rigid = btRigidBody::upcast(&object))
        dynamics.addRigidBody(rigid, int(layers), partners);
    else
        dynamics.addCollisionObject(&object, int(layers), partners);
    dynamics.updateSingleAabb(&object);
}

void PhysicsWorld::Native::TakeOut(btCollisionObject& object) {
    if (!object.getBroadphaseHandle()) return;
    if (object.hasContactResponse()) WakeAround(*object.getBroadphaseHandle());
    dynamics.removeCollisionObject(&object);
}

// Wakes the bodies that rest against an object. Called when the object appears, disappears or moves.
void PhysicsWorld::Native::WakeAround(const btBroadphaseProxy& proxy) {
    const btVector3 margin(0.05f, 0.05f, 0.05f);
    broadphase.Within(proxy.m_aabbMin - margin, proxy.m_aabbMax + margin, AllLayers, true,
                      [](const btBroadphaseProxy& near) {
                          auto* found = static_cast<btCollisionObject*>(near.m_clientObject);
                          if (found && !found->isStaticOrKinematicObject()) found->activate();
                      });
}

void Collider::Native::MakeShape(Collider& collider) {
    shape = solid.MakeShape();
    shape->setUserPointer(&collider);
    if (solid.kind != detail::Solid::Kind::Joined) return;
    auto& whole = static_cast<btCompoundShape&>(*shape);
    for (int i = 0; i < whole.getNumChildShapes(); ++i) whole.getChildShape(i)->setUserPointer(&collider);
}

btCollisionObject& Collider::Native::Object() {
    if (object) return *object;
    if (!scenery) return body->native->rigid;
    Collider& collider = detail::Broadphase::SceneryOf(*scenery);
    if (solid.kind != detail::Solid::Kind::Joined) MakeShape(collider);
    MakeObject(collider, Role::Scenery);
    auto& all = physics.native->dynamics.getCollisionObjectArray();
    object->setWorldArrayIndex(all.size());
    all.push_back(object.get());
    object->setBroadphaseHandle(scenery);
    std::exchange(scenery, nullptr)->m_clientObject = object.get();
    return *object;
}

void Collider::Native::MakeObject(Collider& collider, Role role) {
    object = std::make_unique<btCollisionObject>();
    object->setCollisionShape(shape ? shape.get() : &solid.joined->SharedShape());
    object->setUserPointer(&collider);
    object->setUserIndex(int(role));
    object->setUserIndex2(body ? 1 : 0);
    object->setCollisionFlags(btCollisionObject::CF_STATIC_OBJECT | btCollisionObject::CF_CUSTOM_MATERIAL_CALLBACK |
                              (role == Role::Trigger ? btCollisionObject::CF_NO_CONTACT_RESPONSE : 0) |
                              (role == Role::Character ? btCollisionObject::CF_CHARACTER_OBJECT : 0));
    object->setActivationState(ISLAND_SLEEPING);
    object->setWorldTransform(ToBullet(Frame() * solid.Middle()));
}

void PhysicsWorld::Native::Place(Collider& collider) {
    Release(collider);
    Collider::Native& own = *collider.native;
    for (const GameObject* object = &collider.gameObject; object && !own.body; object = object->Parent())
        if (Body* body = object->GetComponent<Body>(); body && body->native) own.body = body;

    const bool character = own.character;
    const bool alone = character || collider.trigger || !own.body;
    own.place = collider.PlaceIn(own.body && !character ? &own.body->transform : nullptr);
    own.solid = collider.MakeSolid(own.place, collider.trigger || (own.body && !own.body->kinematic));
    if (auto* surface = collider.Type().Cast<MeshCollider>(collider); surface && surface->mesh)
        own.meshVersion = surface->mesh->Version();
    const uint32_t layers = 1u << collider.Layer();
    if (alone && !character && !collider.trigger) {
        const Bounds bounds = own.solid.GetBounds(own.Frame());
        const btVector3 margin = btVector3(1, 1, 1) * gContactBreakingThreshold;
        own.scenery = &broadphase.AddScenery(ToBullet(bounds.Min()) - margin, ToBullet(bounds.Max()) + margin, collider,
                                             int(layers), int(Partners(layers)));
        return WakeAround(*own.scenery);
    }
    own.MakeShape(collider);
    if (!alone) {
        auto& parts = own.body->native->colliders;
        auto younger = [](const Collider* a, const Collider* b) { return a->Id() < b->Id(); };
        parts.insert(std::upper_bound(parts.begin(), parts.end(), &collider, younger), &collider);
        bodies.Add(*own.body, own.body->native->pendingSlot);
        return;
    }
    own.MakeObject(collider, collider.trigger ? Role::Trigger : Role::Character);
    Insert(*own.object, layers);
    if (!collider.trigger) WakeAround(*own.object->getBroadphaseHandle());
    if (own.body) own.body->native->followers.push_back(&collider);
}

void PhysicsWorld::Native::Release(Collider& collider) {
    Collider::Native& own = *collider.native;
    if (own.object) {
        TakeOut(*own.object);
        own.object.reset();
        if (own.body) std::erase(own.body->native->followers, &collider);
    } else if (own.scenery) {  // nothing has come near it that would have to wake
        broadphase.destroyProxy(std::exchange(own.scenery, nullptr), &dispatcher);
    } else if (own.body) {
        // The old shape goes with the collider; the body has none until it is built anew.
        Body::Native& body = *own.body->native;
        std::erase(body.colliders, &collider);
        TakeOut(body.rigid);
        body.rigid.setCollisionShape(&nothing);
        body.compound.reset();
        bodies.Add(*own.body, body.pendingSlot);
    }
    own.body = nullptr;
    own.shape.reset();
}

// Makes the body's shape from its colliders, and with it centre of mass and inertia.
void PhysicsWorld::Native::BuildShape(Body& body) {
    CatchUp(body);
    Body::Native& own = *body.native;
    const Pose pose = own.ObjectPose();
    TakeOut(own.rigid);
    own.compound.reset();
    own.scale = body.transform.LossyScale();

    uint32_t layers = 0;
    float volume = 0;
    Vector3 center;
    own.reach = 0;
    for (Collider* collider : own.colliders) {
        const detail::Solid& solid = collider->native->solid;
        const Bounds bounds = solid.RoughBounds({});
        own.reach = std::max(own.reach, bounds.center.Length() + bounds.extents.Length());
        const float part = std::max(solid.Volume(), 1e-9f);
        volume += part;
        center += solid.Middle().position * part;
        layers |= 1u << collider->Layer();
    }
    own.reach /= std::max(std::min({std::abs(own.scale.x), std::abs(own.scale.y), std::abs(own.scale.z)}), 1e-3f);
    if (volume > 0) center /= volume;
    if (body.ownCenter) center = Vector3::Scale(body.center, own.scale);

    btCollisionShape* shape = &nothing;
    own.frame = {center, {}};
    own.inertia = {0.4f, 0.4f, 0.4f};
    if (own.colliders.size() == 1 && !body.ownCenter) {
        Collider::Native& only = *own.colliders[0]->native;
        only.part = 0;
        shape = only.shape.get();
        own.frame = only.solid.Middle();
        if (only.solid.HasMass()) shape->calculateLocalInertia(1, own.inertia);
    } else if (!own.colliders.empty()) {
        own.compound = std::make_unique<btCompoundShape>(true, int(own.colliders.size()));
        own.inertia = {0, 0, 0};
        for (size_t i = 0; i < own.colliders.size(); ++i) {
            Collider::Native& part = *own.colliders[i]->native;
            part.part = int(i);
            const btTransform place = ToBullet(Inverse(own.frame) * part.solid.Middle());
            own.compound->addChildShape(place, part.shape.get());
            if (!part.solid.HasMass()) continue;
            const float share = std::max(part.solid.Volume(), 1e-9f) / volume;
            btVector3 inertia;
            part.shape->calculateLocalInertia(share, inertia);
            const btVector3 away = place.getOrigin();
            for (int axis = 0; axis < 3; ++axis) {
                const btVector3 turned = place.getBasis()[axis];
                own.inertia[axis] +=
                    (turned * turned).dot(inertia) + share * (away.length2() - away[axis] * away[axis]);
            }
        }
        shape = own.compound.get();
    }
    own.inertia.setMax({1e-5f, 1e-5f, 1e-5f});
    own.center = center;
    own.frameBack = Inverse(own.frame);
    own.rigid.setCollisionShape(shape);
    btVector3 low, high;
    shape->getAabb(btTransform::getIdentity(), low, high);
    own.radius = std::max(0.01f, (high - low)[(high - low).minAxis()] / 2);
    own.rigid.setWorldTransform(ToBullet(pose * own.frame));
    if (!body.kinematic) own.ReadPose();
    own.rigid.setInterpolationWorldTransform(own.rigid.getWorldTransform());
    body.ApplyMass();
    Insert(own.rigid, layers);
    own.rigid.activate(true);
}

// --- Poses ---

void Body::Native::SetRestless() {
    resting = current;
    restingFor = 0;
    rigid.setSleepingThresholds(0.12f, 0.3f);
}

// In a large pile some bodies always tremble. This lets those that tremble in one place fall asleep all the same.
void Body::Native::NoteRest(float seconds) {
    constexpr float way = 0.02f, turn = 0.05f, wait = 0.5f;  // metres, radians, seconds
    const Quaternion &a = current.rotation, &b = resting.rotation;
    const float alike = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
    if ((current.position - resting.position).SqrLength() > way * way || alike * alike < 1 - turn * turn / 4) {
        if (restingFor > 0) SetRestless();
        resting = current;
    } else if ((restingFor += seconds) > wait) {
        rigid.setSleepingThresholds(0.8f, 4);
    }
}

// Returns the axis about which the body falls over, or zero while its centre of mass is above what bears it.
btVector3 Body::Native::FallingAxis() const {
    const btVector3 none(0, 0, 0);
    if (!touching || support.empty() || hasWheels || rigid.getNumConstraintRefs() > 0) return none;
    // Moves a point of the support closer to the centre with each round, until it is there or the whole support turns
    // out to lie on one side.
    const float near = 0.01f * radius;
    btVector3 closest = support.front();
    for (int round = 0; round < 20; ++round) {
        const float distance = closest.length();
        if (distance <= near) return none;
        const btVector3 way = closest / distance;
        const btVector3& next = *std::ranges::min_element(support, {}, [&](const btVector3& p) { return p.dot(way); });
        if (next.dot(way) > near) return way.cross({0, 1, 0});
        const btVector3 side = next - closest;
        closest += side * std::clamp(-closest.dot(side) / side.length2(), 0.0f, 1.0f);
    }
    return none;
}

PhysicsWorld::Native::Part PhysicsWorld::Native::PartOf(Component& component) {
    const ComponentType& type = component.Type();
    if (type.index >= int(parts.size())) parts.resize(type.index + 1, Part::Unknown);
    Part& part = parts[type.index];
    if (part == Part::Unknown)
        part = type.Cast<Body>(component) ? Part::Body : type.Cast<Collider>(component) ? Part::Collider : Part::None;
    return part;
}

void PhysicsWorld::Native::TransformMoved(Transform& transform, bool mayWait) {
    const auto& components = transform.gameObject.Components();
    for (Component* component : components) {
        if (!mayWait || PartOf(*component) != Part::Body) continue;
        auto& body = static_cast<Body&>(*component);
        if (body.native && MayDeferPose(body)) return DeferPose(body);
    }
    transform.LocalToWorld();  // without this the next change would not be reported
    bool isOff = true;
    for (Component* component : components) {
        const Part part = PartOf(*component);
        if (part == Part::Body) {
            auto& body = static_cast<Body&>(*component);
            if (!body.native) continue;
            isOff = false;
            TakePose(body);
        } else if (part == Part::Collider) {
            auto& collider = static_cast<Collider&>(*component);
            if (!collider.native) continue;
            isOff = false;
            if (collider.native->pendingSlot < 0) ColliderMoved(collider);
        }
    }
    if (isOff) transform.ReportMoves(false);  // until it is switched on again
}

void PhysicsWorld::Native::TakePose(Body& body) {
    if (body.native->version != body.transform.Version()) Teleport(body);
}

void PhysicsWorld::Native::Teleport(Body& body) {
    Body::Native& own = *body.native;
    const Pose pose = body.transform.GetPose();
    own.version = body.transform.Version();
    if (!pose.position.IsFinite()) return;
    own.previous = own.current = pose;
    own.rigid.setWorldTransform(ToBullet(pose * own.frame));
    if (!body.kinematic) own.ReadPose();
    own.rigid.setInterpolationWorldTransform(own.rigid.getWorldTransform());
    own.rigid.updateInertiaTensor();
    if (own.moving) own.target = pose;
    own.rigid.activate(true);
    if (const btBroadphaseProxy* proxy = own.rigid.getBroadphaseHandle()) {
        dynamics.updateSingleAabb(&own.rigid);
        if (own.figure && own.figure->late) own.figure->known.Encapsulate(detail::BoxOf(*proxy));
    }
    MoveFollowers(body);
}

void PhysicsWorld::Native::ColliderMoved(Collider& collider) {
    Collider::Native& own = *collider.native;
    if (own.body) TakePose(*own.body);  // on another layer, its move may not be known yet
    if (own.body && !own.character && &own.body->transform == &collider.transform) {  // only its size can change
        const Vector3 scale = collider.transform.LossyScale();
        if ((scale - own.place.scale).SqrLength() > 1e-10f * scale.SqrLength()) collider.ShapeChanged();
        return;
    }
    const Collider::Place place = collider.PlaceIn(own.body && !own.character ? &own.body->transform : nullptr);
    if ((place.scale - own.place.scale).SqrLength() > 1e-10f * place.scale.SqrLength()) return collider.ShapeChanged();
    // Rounding changes the last digits of the parts' places while a body moves. This doesn't count as a move.
    constexpr float way = 1e-4f, turn = 1e-5f;  // metres, about half radians
    const Quaternion &now = place.pose.rotation, &before = own.place.pose.rotation;
    const float turned = Vector3(now.x - before.x, now.y - before.y, now.z - before.z).SqrLength();
    if ((place.pose.position - own.place.pose.position).SqrLength() <= way * way && turned <= turn * turn) return;
    if (own.scenery) own.Object();  // scenery that has moved once will go on moving
    // A dynamic body must be built anew, as its mass lies differently now. In a kinematic one it is enough to move the
    // part.
    btCompoundShape* compound = own.body ? own.body->native->compound.get() : nullptr;
    if (!own.object && (!compound || !own.body->kinematic)) return collider.ShapeChanged();
    own.place = place;
    own.solid = collider.MakeSolid(place, collider.trigger);
    if (own.object) {
        const bool wakes = RoleOf(*own.object) == Role::Scenery;
        if (wakes) WakeAround(*own.object->getBroadphaseHandle());
        own.object->setWorldTransform(ToBullet(own.Frame() * own.solid.Middle()));
        dynamics.updateSingleAabb(own.object.get());
        if (wakes) WakeAround(*own.object->getBroadphaseHandle());
    } else {
        Body::Native& body = *own.body->native;
        compound->updateChildTransform(own.part, ToBullet(body.frameBack * own.solid.Middle()));
        dynamics.updateSingleAabb(&body.rigid);
    }
}

void PhysicsWorld::Native::MoveFollowers(Body& body) {
    for (Collider* collider : body.native->followers) {
        Collider::Native& own = *collider->native;
        if (own.pendingSlot >= 0) continue;
        if (own.character) own.solid = collider->MakeSolid(collider->PlaceIn(nullptr), false);
        own.object->setWorldTransform(ToBullet(own.Frame() * own.solid.Middle()));
        dynamics.updateSingleAabb(own.object.get());
    }
}

void PhysicsWorld::Native::WritePose(Body& body, const Pose& pose) {
    body.transform.ReportMoves(false);
    body.transform.SetPose(pose.position, pose.rotation);
    body.transform.ReportMoves(true);
    body.native->version = body.transform.Version();
}

void PhysicsWorld::Native::WriteNested() {
    std::erase_if(nested, [](const Body* body) {
        Body::Native& own = *body->native;
        // Kinematic bodies without a target move along with the object above.
        return !(own.listed = !body->kinematic || own.moving);
    });
    if (!nestedSorted) {
        auto depth = [](const Body* body) {
            int depth = 0;
            for (const Transform* up = &body->transform; up; up = up->Parent()) ++depth;
            return depth;
        };
        std::stable_sort(nested.begin(), nested.end(),
                         [&](const Body* a, const Body* b) { return depth(a) < depth(b); });
        nestedSorted = true;
    }
    for (Body* body : nested) {
        const Body::Native& own = *body->native;
        if (own.rigid.isActive() || own.version != body->transform.Version()) WritePose(*body, own.ObjectPose());
    }
}

void PhysicsWorld::SyncTransforms(uint32_t layers) {
    // New shapes are made where their objects are now, so all layers must be up to date.
    if (!native->colliders.IsEmpty() || !native->bodies.IsEmpty()) layers = AllLayers;
    if (native->world.HasMoved(layers))
        for (Transform* transform : native->world.TakeMoved(layers)) native->TransformMoved(*transform);
    native->MakeShapes();
}

void PhysicsWorld::Native::MakeShapes() {
    colliders.TakeEach([this](Collider& collider) { Place(collider); });
    bodies.TakeEach([this](Body& body) { BuildShape(body); });
}

// --- Steps ---

// Shows the true poses, without interpolation, from the start of a frame until its last physics step is done.
void PhysicsWorld::ReadInput() { native->ShowPoses(1); }

void PhysicsWorld::AfterPhysics() {
    const double since = Time().Now() - native->lastStep;
    native->ShowPoses(std::clamp(float(since / Time().PhysicsStep()), 0.0f, 1.0f));
}

// Shows the interpolated bodies between their last two poses: 0 is the older one, 1 the newer one.
void PhysicsWorld::Native::ShowPoses(float part) {
    // Bodies that the game has moved since then go on from there, and so do the bodies below them.
    for (const auto* bodies : {&gliding, &nested})
        for (Body* body : *bodies) TakePose(*body);
    auto show = [&](Body& body) {
        const Body::Native& own = *body.native;
        WritePose(body, {Vector3::Lerp(own.previous.position, own.current.position, part),
                         Quaternion::Slerp(own.previous.rotation, own.current.rotation, part)});
    };
    for (Body* body : gliding) {
        body->native->gliding = true;
        if (!body->native->nested) show(*body);
    }
    for (Body* body : nested) {
        if (body->native->gliding)
            show(*body);
        else if (!body->kinematic)
            WritePose(*body, body->native->ObjectPose());
    }
    for (Body* body : gliding) body->native->gliding = false;
}

void PhysicsWorld::PhysicsStep(float seconds) {
    if (native->meshChanges != Mesh::Changes()) {
        native->meshChanges = Mesh::Changes();
        for (MeshCollider* collider : native->meshes)
            if (collider->mesh && collider->mesh->Version() != collider->native->meshVersion) collider->ShapeChanged();
    }
    SyncTransforms();
    native->CatchUpWhereTheyTouch();
    for (Body* body : native->moving) {
        Body::Native& own = *body->native;
        own.previous = std::exchange(own.current, own.target);
        own.rigid.setWorldTransform(ToBullet(own.target * own.frame));
        own.rigid.activate(true);
        native->dynamics.updateSingleAabb(&own.rigid);
    }
    Wheel::Drive(native->wheels, seconds);
    for (Joint* joint : native->joints) joint->Prepare();
    for (Rope* rope : native->ropes) rope->Prepare();
    native->gliding.clear();
    native->LayToRest();
    native->earlier.swap(native->touches);
    native->touches.clear();
    ++native->steps;
    native->stuckContacts = 0;

    native->dynamics.Step(seconds);

    for (Body* body : native->moving) {
        const Body::Native& own = *body->native;
        if (body->interpolated) native->gliding.push_back(body);
        native->WritePose(*body, own.target);
        native->MoveFollowers(*body);
    }
    native->WriteNested();
    for (Body* body : std::exchange(native->moving, {})) body->native->moving = false;
    native->lastStep = Time().Now();
    Joint::BreakOverloaded(native->joints);
    native->RaiseContacts();
}

// --- Bullet's world ---

PhysicsWorld::Dynamics::Dynamics(PhysicsWorld& physics, btDispatcher* dispatcher, btBroadphaseInterface* broadphase,
                                 btConstraintSolver* solver, btCollisionConfiguration* configuration)
    : btDiscreteDynamicsWorld(dispatcher, broadphase, solver, configuration), physics(physics) {
    // Values with which piles come to rest.
    btContactSolverInfo& info = getSolverInfo();
    info.m_numIterations = 15;
    info.m_solverMode |= SOLVER_USE_2_FRICTION_DIRECTIONS;
    info.m_linearSlop = 0.003f;
    info.m_minimumSolverBatchSize = 1;  // heaps that don't touch each other are solved one by one, see solveGroup
    // Bodies that overlap are parted by speed, except those that Solver shifts. If all were shifted, Bullet's large
    // piles would never stop creeping.
    info.m_splitImpulse = true;
    info.m_splitImpulsePenetrationThreshold = -SIMD_INFINITY;
    gDeactivationTime = 0.6f;
    getDispatchInfo().m_useContinuous = false;  // fast bodies are held up in integrateTransforms
}

void PhysicsWorld::Dynamics::TakeGravity() {
    for (int i = 0; i < m_nonStaticRigidBodies.size(); ++i) {
        static_cast<Body*>(m_nonStaticRigidBodies[i]->getUserPointer())->ApplyMass();
        m_nonStaticRigidBodies[i]->activate();
    }
}

// Gives kinematic bodies that move to a target the speed of that move, with which they push. The others have no speed.
void PhysicsWorld::Dynamics::saveKinematicState(btScalar seconds) {
    Native& native = *physics.native;
    for (Body* body : std::exchange(native.swept, native.moving)) {
        body->native->swept = false;
        if (body->native->moving) continue;
        body->native->rigid.setLinearVelocity({0, 0, 0});
        body->native->rigid.setAngularVelocity({0, 0, 0});
    }
    for (Body* body : native.swept) {
        body->native->swept = true;
        body->native->rigid.saveKinematicState(seconds);
    }
}

// Metres a second that the surface of a turning body loses each second, while it touches something. About a third of it
// slows the rolling.
static constexpr float rollingResistance = 1;

void PhysicsWorld::Dynamics::predictUnconstraintMotion(btScalar seconds) {
    for (int i = 0; i < m_nonStaticRigidBodies.size(); ++i) {
        btRigidBody& rigid = *m_nonStaticRigidBodies[i];
        if (!rigid.isActive() || rigid.isKinematicObject()) continue;
        const Body& body = *static_cast<Body*>(rigid.getUserPointer());
        Body::Native& own = *body.native;
        const btVector3 axis = body.gravity ? own.FallingAxis() : btVector3(0, 0, 0);
        // A body that falls over is not at rest, however slowly it begins. Neither is one that sinks: it may tip a
        // seesaw, or a sofa to which it is welded. If it stays in its place all the same, something holds it.
        constexpr float patience = 1, slow = 0.02f;  // seconds, metres a second
        const bool sinks = body.gravity && rigid.getLinearVelocity().y() < -slow;
        const bool falls = (sinks || !axis.isZero()) && !own.isHeld && own.restingFor < patience;
        if (falls) rigid.setDeactivationTime(std::max(0.0f, rigid.getDeactivationTime() - seconds));
        // A body that is about to come to rest is slowed a little more, so that piles settle.
        const bool settles = body.gravity && !falls && rigid.getDeactivationTime() > 0;
        const float more = settles ? 5 : 0, drag = body.drag + more, angularDrag = body.angularDrag + more;
        rigid.setLinearVelocity(rigid.getLinearVelocity() * std::max(0.0f, 1 - drag * seconds));
        btVector3 turning = rigid.getAngularVelocity() * std::max(0.0f, 1 - angularDrag * seconds);
        // The ground slows a rolling body a little. Otherwise a bottle would roll for ever, and keep a whole pile
        // awake. This must not hold a fridge that stands on one edge, nor a seesaw: a body is slowed the less, the
        // farther its parts are from the axis. Limbs of people always count as small, as they would tremble, and so do
        // vehicles, which would get stuck in doorways.
        if (std::exchange(own.touching, false) && body.gravity) {
            const auto slowed = [&](const btVector3& turn, float resistance) {
                const btVector3 about = turn * rigid.getWorldTransform().getBasis();  // in the body's own directions
                const float ofParts = own.figure || own.hasWheels ? 0 : std::sqrt(own.inertia.dot(about * about) / 2);
                const float speed = std::max({own.radius * turn.length(), ofParts, 1e-6f});
                return turn * std::max(0.0f, 1 - resistance * seconds / speed);
            };
            const btVector3 falling = axis * axis.dot(turning);
            turning = slowed(turning - falling, rollingResistance) + slowed(falling, rollingResistance / 10);
        }
        rigid.setAngularVelocity(turning);
    }
}

void PhysicsWorld::Dynamics::integrateTransforms(btScalar seconds) {
    Native& native = *physics.native;
    for (int i = 0; i < m_nonStaticRigidBodies.size(); ++i) {
        btRigidBody& rigid = *m_nonStaticRigidBodies[i];
        if (!rigid.isActive() || rigid.isKinematicObject()) continue;
        Body& body = *static_cast<Body*>(rigid.getUserPointer());
        Body::Native& own = *body.native;
        const float turning = rigid.getAngularVelocity().length2();
        if (turning > body.maxAngularSpeed * body.maxAngularSpeed)
            rigid.setAngularVelocity(rigid.getAngularVelocity() * (body.maxAngularSpeed / std::sqrt(turning)));

        float part = 1;
        if (body.continuous)
            part = native.FreePart(body, seconds);
        else if (own.hasWheels)
            part = native.FreePartOfVehicle(body, seconds);
        else if (body.gravity && rigid.getLinearVelocity().y() * seconds < -own.radius)
            part = native.FreeFall(body, seconds);  // floors and meadows are thin: it would be below them at once
        btTransform next;
        rigid.predictIntegratedTransform(seconds * part, next);
        rigid.proceedToTransform(next);
        updateSingleAabb(&rigid);

        own.previous = own.current;
        own.ReadPose();
        own.NoteRest(seconds);
        if (body.interpolated) native.gliding.push_back(&body);
        if (!own.nested) native.WritePose(body, own.current);
        if (!own.followers.empty()) native.MoveFollowers(body);
    }
}

}  // namespace engine
