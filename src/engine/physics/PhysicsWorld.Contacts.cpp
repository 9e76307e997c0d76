#include <BulletCollision/CollisionDispatch/btCollisionObjectWrapper.h>
#include <BulletCollision/CollisionDispatch/btCompoundCollisionAlgorithm.h>
#include <BulletCollision/CollisionDispatch/btCompoundCompoundCollisionAlgorithm.h>

#include <algorithm>
#include <iterator>
#include <utility>

#include "engine/physics/Collision.h"
#include "engine/physics/FeltLayers.h"
#include "engine/physics/MovingFloor.h"
#include "engine/physics/Native.h"

namespace engine {

using detail::FromBullet;
using detail::Role;
using detail::RoleOf;

namespace {

// Pairs of triggers and pairs of solid colliders are told apart by the highest bit of their key.
constexpr uint64_t triggerKey = uint64_t(1) << 63;

uint64_t KeyOf(const Collider& a, const Collider& b) {
    return uint64_t(std::min(a.Id(), b.Id())) << 32 | uint32_t(std::max(a.Id(), b.Id()));
}

// A short hash of a pair's key, for Native::ignores.
uint16_t MarkOf(uint64_t key) { return uint16_t(key * 0x9E3779B97F4A7C15u >> 48); }

float Combined(PhysicsMaterial::Combine rule, float a, float b) {
    switch (rule) {
        case PhysicsMaterial::Combine::Average: return (a + b) / 2;
        case PhysicsMaterial::Combine::Minimum: return std::min(a, b);
        case PhysicsMaterial::Combine::Multiply: return a * b;
        case PhysicsMaterial::Combine::Maximum: return std::max(a, b);
    }
    return a;
}

Collider* ColliderOf(const btCollisionObjectWrapper* wrapper) {
    const btCollisionObject& object = *wrapper->getCollisionObject();
    if (RoleOf(object) != Role::Shape) return static_cast<Collider*>(object.getUserPointer());
    // A triangle or a part of a compound is wrapped by what it belongs to.
    for (; wrapper; wrapper = wrapper->m_parent)
        if (void* collider = wrapper->getCollisionShape()->getUserPointer()) return static_cast<Collider*>(collider);
    return nullptr;
}

}  // namespace

// --- Bullet's callbacks ---

// The contact points of the pair that Bullet is looking at.
static thread_local struct {
    int contacts = 0;
    float deepest = 0;  // metres between the surfaces; below 0: they overlap
} met;

// Bullet would push down what has sunk into the ground by more than its half. Lifts it by its middle: lifted by a
// corner, a thin thing would turn over and sink on.
static void LiftOut(btManifoldPoint& point, const btCollisionObjectWrapper& thing,
                    const btCollisionObjectWrapper& ground) {
    const auto& triangle = static_cast<const btTriangleShape&>(*ground.getCollisionShape());
    const btTransform& place = ground.getWorldTransform();
    btVector3 up;
    triangle.calcNormal(up);
    up = place.getBasis() * up;
    if (point.m_normalWorldOnB.dot(up) >= 0) return;
    const btVector3 middle = thing.getWorldTransform().getOrigin();
    const float depth = up.dot(place(triangle.m_vertices1[0]) - middle) + 0.01f;  // metres, up to a little above
    constexpr float deepest = 0.5f;  // a vehicle in a tunnel is not in the ground
    if (depth > deepest) return;
    point.m_normalWorldOnB = up;
    point.m_localPointA = thing.getCollisionObject()->getWorldTransform().invXform(middle);
    point.m_localPointB = place.invXform(middle + up * depth);
}

// Bullet sometimes finds a contact of two convex shapes with its normal turned round, which would nail a thing to the
// ground askew. Turns it back: the middle of a shape lies behind its surface.
static void TurnOutwards(btManifoldPoint& point, const btCollisionObjectWrapper& a, const btCollisionObjectWrapper& b) {
    const auto toMiddle = [](const btCollisionObjectWrapper& side, const btVector3& surface) {
        if (side.getCollisionShape()->getShapeType() == TRIANGLE_SHAPE_PROXYTYPE) return btVector3(0, 0, 0);
        // Only the direction counts: the normal is not exact enough for the far middle of a wide floor.
        const btVector3 way = side.getWorldTransform().getOrigin() - surface;
        return way / std::max(way.length(), 1e-6f);
    };
    const btVector3 way = toMiddle(a, point.m_positionWorldOnA) - toMiddle(b, point.m_positionWorldOnB);
    if (way.dot(point.m_normalWorldOnB) < 0) point.m_normalWorldOnB = -point.m_normalWorldOnB;
}

// Sets friction and bounce of a new contact point, and notes which parts of the bodies touch.
bool PhysicsWorld::Native::ContactAdded(btManifoldPoint& point, const btCollisionObjectWrapper* wrapperA, int, int,
                                        const btCollisionObjectWrapper* wrapperB, int, int) {
    static const PhysicsMaterial usual;
    ++met.contacts;
    met.deepest = std::min(met.deepest, point.getDistance());
    const Collider *a = ColliderOf(wrapperA), *b = ColliderOf(wrapperB);
    if (!a || !b) return false;
    TurnOutwards(point, *wrapperA, *wrapperB);
    if (b->native->solid.IsGround()) LiftOut(point, *wrapperA, *wrapperB);
    point.m_partId0 = a->native->part;
    point.m_partId1 = b->native->part;
    const PhysicsMaterial& materialA = a->material ? *a->material : usual;
    const PhysicsMaterial& materialB = b->material ? *b->material : usual;
    float frictionA = materialA.dynamicFriction, frictionB = materialB.dynamicFriction;
    if (frictionA != materialA.staticFriction || frictionB != materialB.staticFriction) {
        auto velocity = [&](const btCollisionObjectWrapper* wrapper) {
            const btRigidBody* rigid = btRigidBody::upcast(wrapper->getCollisionObject());
            if (!rigid) return btVector3(0, 0, 0);
            return rigid->getVelocityInLocalPoint(point.m_positionWorldOnB - rigid->getCenterOfMassPosition());
        };
        const btVector3 way = velocity(wrapperA) - velocity(wrapperB);
        const btVector3 sliding = way - point.m_normalWorldOnB * way.dot(point.m_normalWorldOnB);
        if (sliding.length2() < 0.05f * 0.05f) {
            frictionA = materialA.staticFriction;
            frictionB = materialB.staticFriction;
        }
    }
    point.m_combinedFriction =
        Combined(std::max(materialA.frictionCombine, materialB.frictionCombine), frictionA, frictionB);
    point.m_combinedRestitution = Combined(std::max(materialA.bounceCombine, materialB.bounceCombine),
                                           materialA.bounciness, materialB.bounciness);
    return true;
}

// The scenery of the pair that Bullet is looking at, if there is some.
static thread_local const Collider* sceneryOfPair = nullptr;

// Bullet asks this for each pair of parts when compound shapes meet.
bool PhysicsWorld::Native::PartsMayTouch(const btCollisionShape* shapeA, const btCollisionShape* shapeB) {
    const auto owner = [](const btCollisionShape* shape) {
        const auto* collider = static_cast<const Collider*>(shape->getUserPointer());
        return collider ? collider : sceneryOfPair;  // see Joined::SharedShape
    };
    const Collider *a = owner(shapeA), *b = owner(shapeB);
    return !a || !b || a->native->physics.native->MayTouch(*a, *b);
}

// Wakes a body that has slept against another one when that one leaves it. A body that its neighbour has woken only
// dozes at first, and would sleep on in the air if the neighbour is gone in the next step.
void PhysicsWorld::Native::ContactEnded(btPersistentManifold* const& manifold) {
    for (const btCollisionObject* object : {manifold->getBody0(), manifold->getBody1()}) {
        const bool dozes =
            object->getActivationState() == WANTS_DEACTIVATION && object->getDeactivationTime() <= gDeactivationTime;
        if (!object->isActive() || dozes) object->activate();
    }
}

void PhysicsWorld::Native::HandlePair(btBroadphasePair& pair, btCollisionDispatcher& dispatcher,
                                      const btDispatcherInfo& info) {
    const auto &a = *static_cast<btCollisionObject*>(pair.m_pProxy0->m_clientObject),
               &b = *static_cast<btCollisionObject*>(pair.m_pProxy1->m_clientObject);
    if (RoleOf(a) == Role::Trigger)
        static_cast<Collider*>(a.getUserPointer())->native->physics.native->TestTrigger(a, b);
    else if (RoleOf(b) == Role::Trigger)
        static_cast<Collider*>(b.getUserPointer())->native->physics.native->TestTrigger(b, a);
    else if (RoleOf(a) == Role::Shape && RoleOf(b) == Role::Shape) {
        Body::Native& body = *static_cast<Body*>(a.getUserPointer())->native;
        body.physics.native->HandleBodies(pair, body, *static_cast<Body*>(b.getUserPointer())->native, info);
    } else {
        const btCollisionObject* scenery = RoleOf(a) == Role::Scenery ? &a : RoleOf(b) == Role::Scenery ? &b : nullptr;
        sceneryOfPair = scenery ? static_cast<const Collider*>(scenery->getUserPointer()) : nullptr;
        btCollisionDispatcher::defaultNearCallback(pair, dispatcher, info);
    }
}

// Limits for the contact points of bodies that lie in one another.
static constexpr int mostStuckContacts = 1000;  // in a step; beyond this, such bodies pass through each other
// Bodies in one another are not told about their collisions from here on; two hundred things in a pile have fewer.
static constexpr int heap = 900;

static constexpr int patience = 50;  // steps for which things that were put into one another are pushed apart

// Bullet keeps a number for us with each pair: for how many steps its bodies have been pushed apart without success, or
// this value if they pass through each other.
static constexpr int passes = -1;

// Handles a pair of bodies that may touch. Bodies that were put into one another are pushed apart for a while. If that
// fails, or if too many lie in one spot, they pass through each other until they are apart: a hundred cars in one spot
// would have a million contacts.
void PhysicsWorld::Native::HandleBodies(btBroadphasePair& pair, Body::Native& a, Body::Native& b,
                                        const btDispatcherInfo& info) {
    const float deep = 0.5f * std::min(a.radius, b.radius);
    const btVector3 way = a.rigid.getCenterOfMassPosition() - b.rigid.getCenterOfMassPosition();
    const bool isInIt = way.length2() < deep * deep;
    const auto areStuck = [&] { return isInIt || (a.stuckAt >= steps - 1 && b.stuckAt >= steps - 1); };
    int& pushed = pair.m_internalTmpValue;
    const btBroadphaseProxy &boxA = *pair.m_pProxy0, &boxB = *pair.m_pProxy1;
    if (pushed == passes) {
        if (TestAabbAgainstAabb2(boxA.m_aabbMin, boxA.m_aabbMax, boxB.m_aabbMin, boxB.m_aabbMax)) {
            a.leavesUntil = b.leavesUntil = steps + patience;
            return;
        }
        pushed = 0;
    }
    if (pushed > patience || (stuckContacts >= mostStuckContacts && areStuck())) {
        pushed = passes;
        return broadphase.getOverlappingPairCache()->cleanOverlappingPair(pair, &dispatcher);
    }
    sceneryOfPair = nullptr;
    met = {};
    btCollisionDispatcher::defaultNearCallback(pair, dispatcher, info);
    if (met.deepest < -deep) a.stuckAt = b.stuckAt = steps;
    if (areStuck()) stuckContacts += met.contacts;
    // A friend's vehicle is not free here, but it too is parted gently from one that was put into it.
    const bool mayPart = MayPart(a, b);
    // Only free bodies count as pushed apart: a frozen one stays a wall, and a plank bears what stands on it.
    const bool areFree = !a.rigid.isStaticOrKinematicObject() && !b.rigid.isStaticOrKinematicObject() &&
                         dispatcher.needsResponse(&a.rigid, &b.rigid);
    pushed = areFree && mayPart && met.deepest < (isInIt ? -0.02f : -std::max(deep, 0.1f)) ? pushed + 1 : 0;
}

// Vehicles may pass through each other only if they were put into one another: a car that rams another doesn't get
// through.
bool PhysicsWorld::Native::MayPart(Body::Native& a, Body::Native& b) const {
    if (!a.hasWheels || !b.hasWheels) return true;
    const bool wasPut = std::max(a.leavesUntil, b.leavesUntil) >= steps;
    if (wasPut && met.deepest < -0.02f) a.leavesUntil = b.leavesUntil = steps + patience;
    return wasPut;
}

bool PhysicsWorld::Native::PassEachOther(const Body::Native& a, const Body::Native& b) {
    // In the step in which the bodies were put there, Bullet has no pair for them yet, so their distance decides.
    const btVector3 way = a.rigid.getCenterOfMassPosition() - b.rigid.getCenterOfMassPosition();
    const float near = std::min(a.radius, b.radius);
    if (way.length2() < near * near) return true;
    btBroadphaseProxy *proxyA = const_cast<btBroadphaseProxy*>(a.rigid.getBroadphaseHandle()),
                      *proxyB = const_cast<btBroadphaseProxy*>(b.rigid.getBroadphaseHandle());
    const btBroadphasePair* pair =
        proxyA && proxyB ? broadphase.getOverlappingPairCache()->findPair(proxyA, proxyB) : nullptr;
    if (pair) return pair->m_internalTmpValue == passes;
    return proxyA && proxyB && broadphase.HavePassed(*proxyA, *proxyB);
}

// Bullet would reserve 4 MB for contacts. With these small pools it allocates further ones one by one.
static btDefaultCollisionConstructionInfo SmallPools() {
    btDefaultCollisionConstructionInfo info;
    info.m_defaultMaxPersistentManifoldPoolSize = info.m_defaultMaxCollisionAlgorithmPoolSize = 128;
    return info;
}

PhysicsWorld::Native::Native(PhysicsWorld& physics)
    : world(World::Current()),
      physics(physics),
      configuration(SmallPools()),
      dispatcher(*this, &configuration),
      dynamics(physics, &dispatcher, &broadphase, &solver, &configuration) {
    // These callbacks are shared by all worlds of the process, and find the right world through the colliders.
    gContactAddedCallback = &ContactAdded;
    gContactEndedCallback = &ContactEnded;
    gCompoundChildShapePairCallback = &PartsMayTouch;
    gCompoundCompoundChildShapePairCallback = &PartsMayTouch;
    dispatcher.setNearCallback(&HandlePair);
    broadphase.getOverlappingPairCache()->setOverlapFilterCallback(&filter);
}

// --- Who touches whom ---

bool PhysicsWorld::Native::MayTouch(const Collider& a, const Collider& b) const {
    return physics.LayersCollide(a.Layer(), b.Layer()) && !IsIgnored(a, b);
}

bool PhysicsWorld::Native::IsIgnored(const Collider& a, const Collider& b) const {
    const uint64_t key = KeyOf(a, b);
    return ignores[MarkOf(key)] && ignored.contains(key);
}

bool PhysicsWorld::Native::Filter::needBroadphaseCollision(btBroadphaseProxy* proxyA, btBroadphaseProxy* proxyB) const {
    if (!(proxyA->m_collisionFilterGroup & proxyB->m_collisionFilterMask) ||
        !(proxyB->m_collisionFilterGroup & proxyA->m_collisionFilterMask))
        return false;
    struct Side {
        Role role = Role::Scenery;
        Collider* collider = nullptr;  // none for Shape
        const Body* body = nullptr;
        bool isStill = true;

        explicit Side(const btBroadphaseProxy& proxy) {
            const auto* object = static_cast<const btCollisionObject*>(proxy.m_clientObject);
            if (object) role = RoleOf(*object);
            if (role == Role::Shape) {
                body = static_cast<const Body*>(object->getUserPointer());
                isStill = object->isStaticOrKinematicObject();
            } else {
                collider =
                    object ? static_cast<Collider*>(object->getUserPointer()) : &detail::Broadphase::SceneryOf(proxy);
                body = collider->native->body;
            }
        }
    };
    const Side a(*proxyA), b(*proxyB);
    if (a.body && a.body == b.body) return false;
    if (a.role == Role::Trigger || b.role == Role::Trigger) {
        if (!a.body && !b.body && a.role != Role::Character && b.role != Role::Character) return false;
    } else if (a.isStill && b.isStill) {
        return false;
    } else if (a.body && b.body) {
        // A body that moves along below another one never pushes that. No kinematic body can stop a moving floor.
        const Side &carried = a.isStill ? a : b, &carrier = a.isStill ? b : a;
        if (carried.isStill &&
            (carried.body->transform.IsChildOf(carrier.body->transform) || carrier.body->GetComponent<MovingFloor>()))
            return false;
    }
    // A character passes through its own object and everything below it, and never stops a moving floor.
    auto passes = [](const Collider* collider, const Collider* other, const Body* otherBody) {
        const CharacterController* character = collider ? collider->native->character : nullptr;
        return character && (!character->DetectsCollisions() ||
                             (other ? other->transform : otherBody->transform).IsChildOf(character->transform) ||
                             (!other && otherBody->GetComponent<MovingFloor>()));
    };
    if (passes(a.collider, b.collider, b.body) || passes(b.collider, a.collider, a.body)) return false;
    // Between bodies of several parts, PartsMayTouch decides.
    auto onlyPart = [](const Collider* collider, const Body* body) -> const Collider* {
        if (collider) return collider;
        return body->native->colliders.size() == 1 ? body->native->colliders[0] : nullptr;
    };
    const Collider *partA = onlyPart(a.collider, a.body), *partB = onlyPart(b.collider, b.body);
    if (partA && partB && !partA->native->physics.native->MayTouch(*partA, *partB)) return false;
    for (const Side& side : {a, b})
        if (side.role == Role::Scenery) side.collider->native->Object();  // makes its Bullet object
    return true;
}

bool PhysicsWorld::Native::Dispatcher::needsResponse(const btCollisionObject* a, const btCollisionObject* b) {
    const auto isOnlyFelt = [felt = *feltLayers](const btCollisionObject& object, const btCollisionObject& by) {
        return uint32_t(object.getBroadphaseHandle()->m_collisionFilterGroup) & felt && !by.isStaticOrKinematicObject();
    };
    return btCollisionDispatcher::needsResponse(a, b) && !isOnlyFelt(*a, *b) && !isOnlyFelt(*b, *a);
}

bool PhysicsWorld::Native::Solver::IsVehicle(const btCollisionObject& object) {
    return RoleOf(object) == Role::Shape && static_cast<Body*>(object.getUserPointer())->native->hasWheels;
}

// True for vehicles that drive into one another or into a wall. Not in a heap, which comes to rest sooner if the
// vehicles are parted by speed.
bool PhysicsWorld::Native::Solver::AreShifted(const btPersistentManifold& touch) {
    const auto isVehicleOrWall = [](const btCollisionObject& object) {
        return object.isStaticObject() || IsVehicle(object);
    };
    return isVehicleOrWall(*touch.getBody0()) && isVehicleOrWall(*touch.getBody1()) && touch.getNumContacts() > 0 &&
           !(touch.getContactPoint(0).m_contactPointFlags & BT_CONTACT_FLAG_HAS_CONTACT_ERP);  // see CollectTouches
}

void PhysicsWorld::Native::Solver::convertContacts(btPersistentManifold** manifolds, int count,
                                                   const btContactSolverInfo& info) {
    btContactSolverInfo shifting = info;
    // Metres; vehicles that are deeper than this in something are shifted.
    shifting.m_splitImpulsePenetrationThreshold = -0.05f;
    for (int i = 0; i < count; ++i) ConvertTouch(*manifolds[i], AreShifted(*manifolds[i]) ? shifting : info);
}

btScalar PhysicsWorld::Native::Solver::solveGroup(btCollisionObject** bodies, int bodyCount,
                                                  btPersistentManifold** touches, int touchCount,
                                                  btTypedConstraint** ties, int tieCount,
                                                  const btContactSolverInfo& info, btIDebugDraw* drawer,
                                                  btDispatcher* dispatcher) {
    btContactSolverInfo own = info;
    // The weight of a stack is passed on by one thing in each round. With too few rounds the things sink into each
    // other, and thin ones slide apart, so the solver goes on until a round changes hardly any speed. Up to ten things
    // need no more than the usual rounds, large heaps would take too long, and chains would stretch when they swing.
    if (tieCount == 0 && bodyCount > 10 && bodyCount <= 65) {
        constexpr float hardly = 0.03f;  // metres a second
        own.m_leastSquaresResidualThreshold = hardly * hardly;
        own.m_numIterations = 90;
    }
    return btSequentialImpulseConstraintSolver::solveGroup(bodies, bodyCount, touches, touchCount, ties, tieCount, own,
                                                           drawer, dispatcher);
}

// Things that don't give way would hold a vehicle fast by friction: the posts of a narrow doorway, or the copy of a
// friend's car on the player's truck. So they have none on a vehicle below them, nor beside one that is slow. A pushing
// velocity counts only at the body's sides, so the body doesn't carry the things that lie on it.
void PhysicsWorld::Native::Solver::ConvertTouch(btPersistentManifold& touch, const btContactSolverInfo& info) {
    constexpr float steep = 0.7f;  // a normal that points further up or down belongs to a body that lies on another
    if (touch.getNumContacts() == 0) return;
    const btCollisionObject *a = touch.getBody0(), *b = touch.getBody1();
    const float up = touch.getContactPoint(0).m_normalWorldOnB.y();
    const bool isBeside = std::abs(up) < steep;
    const auto clamps = [&](const btCollisionObject& object, const btCollisionObject& vehicle) {
        if (!object.isStaticOrKinematicObject() || !IsVehicle(vehicle)) return false;
        constexpr float slow = 3;  // metres a second
        return isBeside ? btRigidBody::upcast(&vehicle)->getLinearVelocity().length2() < slow * slow
                        : &vehicle == (up > 0 ? b : a);
    };
    if (clamps(*a, *b) || clamps(*b, *a))
        for (int i = 0; i < touch.getNumContacts(); ++i) touch.getContactPoint(i).m_combinedFriction = 0;
    int pusher = -1;
    if (isBeside) {
        for (const btCollisionObject* object : {a, b}) {
            if (RoleOf(*object) != Role::Shape) continue;
            const btVector3& pushing = static_cast<Body*>(object->getUserPointer())->native->pushing;
            if (pushing.isZero()) continue;
            pusher = getOrInitSolverBody(const_cast<btCollisionObject&>(*object), info.m_timeStep);
            m_tmpSolverBodyPool[pusher].m_linearVelocity = pushing;
        }
    }
    convertContact(&touch, info);
    if (pusher >= 0) m_tmpSolverBodyPool[pusher].m_linearVelocity.setZero();
}

void PhysicsWorld::SetLayersCollide(int a, int b, bool on) {
    if (LayersCollide(a, b) == on) return;
    layerMatrix[a] = (layerMatrix[a] & ~(1u << b)) | uint32_t(on) << b;
    layerMatrix[b] = (layerMatrix[b] & ~(1u << a)) | uint32_t(on) << a;
    native->FilterAgain();
}

void PhysicsWorld::Native::FilterAgain(btCollisionObject& object) {
    btBroadphaseProxy* proxy = object.getBroadphaseHandle();
    if (!proxy) return;
    proxy->m_collisionFilterMask = int(Partners(object, uint32_t(proxy->m_collisionFilterGroup)));
    dynamics.refreshBroadphaseProxy(&object);
    dynamics.updateSingleAabb(&object);
    if (!object.isStaticOrKinematicObject()) object.activate();
}

void PhysicsWorld::Native::FilterAgain() {
    for (Collider* collider : FindComponents<Collider>())
        if (collider->native && collider->native->scenery) collider->native->Object();
    auto& objects = dynamics.getCollisionObjectArray();
    for (int i = 0; i < objects.size(); ++i) FilterAgain(*objects[i]);
}

void PhysicsWorld::IgnoreCollision(Collider& a, Collider& b, bool ignore) {
    if (&a == &b || ignore == IsCollisionIgnored(a, b)) return;
    auto& ignored = native->ignored;
    if (ignore) {
        if (ignored.size() >= native->ignoredLimit) {
            std::erase_if(ignored, [](auto& pair) { return !pair.second.first || !pair.second.second; });
            native->ignores.reset();
            for (const auto& [key, pair] : ignored) native->ignores[MarkOf(key)] = true;
            native->ignoredLimit = std::max<size_t>(256, ignored.size() * 2);
        }
        ignored[KeyOf(a, b)] = {Ref<Collider>(a), Ref<Collider>(b)};
        native->ignores[MarkOf(KeyOf(a, b))] = true;
    } else {
        ignored.erase(KeyOf(a, b));
    }
    if (!a.native || !b.native) return;
    SyncTransforms();
    native->FilterAgain(a.native->Object());
    native->FilterAgain(b.native->Object());
}

bool PhysicsWorld::IsCollisionIgnored(const Collider& a, const Collider& b) const { return native->IsIgnored(a, b); }

// --- Contacts ---

HookSet PhysicsWorld::Native::HooksFor(const Collider& collider) {
    const Body* body = collider.native->body;
    return collider.gameObject.Hooks() | (body ? body->gameObject.Hooks() : 0);
}

void PhysicsWorld::Native::AddTouch(Collider& a, Collider& b, uint64_t kind, btPersistentManifold* manifold) {
    Touch& touch = added.emplace_back();
    touch.key = KeyOf(a, b) | kind;
    touch.a = {a, a.native->stay};
    touch.b = {b, b.native->stay};
    if (a.Id() > b.Id()) std::swap(touch.a, touch.b);
    touch.manifold = manifold;
}

// Whether a component on the side of `own` wants to be told that it touches `other`. One of them is a trigger.
bool PhysicsWorld::Native::HearsOfTrigger(const Collider& own, const Collider& other) {
    HookSet hooks = own.gameObject.Hooks();
    if (const Body* body = own.native->body) {
        const Transform* interest = body->interest.Get();
        if (!interest || other.transform.IsChildOf(*interest))
            hooks |= body->gameObject.Hooks();
        else if (&body->gameObject == &own.gameObject)
            return false;
    }
    return hooks & triggerHooks;
}

void PhysicsWorld::Native::TestTrigger(const btCollisionObject& object, const btCollisionObject& other) {
    auto& trigger = *static_cast<Collider*>(object.getUserPointer());
    const auto test = [&](Collider& collider) {
        if (!HearsOfTrigger(trigger, collider) && !HearsOfTrigger(collider, trigger)) return;
        if (!MayTouch(trigger, collider)) return;
        const Body *of = trigger.native->body, *its = collider.native->body;
        if (of && its && RoleOf(other) == Role::Shape && PassEachOther(*of->native, *its->native)) return;
        if (detail::Overlap(trigger.native->solid, trigger.native->Frame(), collider.native->solid,
                            collider.native->Frame()))
            AddTouch(trigger, collider, triggerKey, nullptr);
    };
    if (RoleOf(other) == Role::Shape)
        for (Collider* collider : static_cast<Body*>(other.getUserPointer())->native->colliders) test(*collider);
    else
        test(*static_cast<Collider*>(other.getUserPointer()));
}

static bool AreAsleep(const btPersistentManifold& manifold) {
    return !manifold.getBody0()->isActive() && !manifold.getBody1()->isActive();
}

// Takes the touches of bodies that have fallen asleep out of the list that each step works through. A character is
// never awake for Bullet, and goes on telling whom it touches.
void PhysicsWorld::Native::LayToRest() {
    std::erase_if(touches, [this](Touch& touch) {
        btPersistentManifold* manifold = touch.manifold;
        if (!manifold || !AreAsleep(*manifold) || RoleOf(*manifold->getBody0()) == Role::Character ||
            RoleOf(*manifold->getBody1()) == Role::Character)
            return false;
        manifold->m_companionIdA = int(resting.size());
        resting.push_back(std::move(touch));
        return true;
    });
}

// Called when one of the two bodies may wake, or when they no longer touch.
void PhysicsWorld::Native::EndRest(const btPersistentManifold& manifold) {
    const size_t place = size_t(manifold.m_companionIdA);
    if (place >= resting.size() || resting[place].manifold != &manifold) return;
    woken.push_back(std::move(resting[place]));
    if (place + 1 < resting.size()) {
        resting[place] = std::move(resting.back());
        resting[place].manifold->m_companionIdA = int(place);
    }
    resting.pop_back();
}

void PhysicsWorld::Native::Forget(const btPersistentManifold& manifold) {
    EndRest(manifold);
    const size_t place = size_t(manifold.m_companionIdA);
    if (place < touches.size() && touches[place].manifold == &manifold) touches[place].manifold = nullptr;
}

// Notes that the body touches another one, and where that one bears it.
void Body::Native::NoteSupport(const btPersistentManifold& touch) {
    constexpr float fast = 0.5f, steep = 0.7f;     // radians a second, height of a normal
    constexpr float near = 0.002f, deep = -0.03f;  // metres
    if (!std::exchange(touching, true)) {
        support.clear();
        isHeld = false;
    }
    const bool mayFall = rigid.isActive() && !rigid.isKinematicObject();
    if (!mayFall || rigid.getAngularVelocity().length2() > fast * fast) return;
    const bool isFirst = touch.getBody0() == &rigid;
    for (int i = 0; i < touch.getNumContacts(); ++i) {
        const btManifoldPoint& point = touch.getContactPoint(i);
        if (point.getDistance() > near) continue;
        const btVector3& normal = point.m_normalWorldOnB;
        if ((isFirst ? normal.y() : -normal.y()) < steep) {
            isHeld = true;
            continue;
        }
        // Looks along the normal instead of down, so that a log on a slope counts as supported.
        const btVector3 way =
            (isFirst ? point.m_positionWorldOnA : point.m_positionWorldOnB) - rigid.getCenterOfMassPosition();
        // A body that has sunk into another one counts as supported until it is pushed out.
        const btVector3 beside = point.getDistance() < deep ? btVector3(0, 0, 0) : way - normal * way.dot(normal);
        support.emplace_back(beside.x(), 0, beside.z());
    }
}

// Marks the bodies that touch something, and lists the contacts that components listen to, with the velocities before
// the solver changes them.
void PhysicsWorld::Native::CollectTouches() {
    for (btPersistentManifold* each : dispatcher.manifolds) {
        btPersistentManifold& manifold = *each;
        if (manifold.getNumContacts() == 0) continue;
        int stuck = 0, leaving = 0;
        for (const btCollisionObject* object : {manifold.getBody0(), manifold.getBody1()}) {
            if (RoleOf(*object) != Role::Shape) continue;
            Body::Native& body = *static_cast<Body*>(object->getUserPointer())->native;
            body.NoteSupport(manifold);
            stuck += body.stuckAt >= steps - 1;
            leaving += body.hasWheels && body.leavesUntil > steps;
        }
        // Vehicles that were put into one another, and heaps, are parted gently. Other piles settle sooner without
        // this.
        if (stuck == 2 && (leaving == 2 || stuckContacts >= heap)) {
            for (int point = 0; point < manifold.getNumContacts(); ++point) {
                manifold.getContactPoint(point).m_contactPointFlags |= BT_CONTACT_FLAG_HAS_CONTACT_ERP;
                manifold.getContactPoint(point).m_contactERP = detail::PerStep(0.02f);
            }
            if (stuckContacts >= heap) continue;  // contacts in a heap are not reported
        }
        auto colliderOf = [](const btCollisionObject& object, int part) {
            return RoleOf(object) == Role::Shape ? static_cast<Body*>(object.getUserPointer())->native->colliders[part]
                                                 : static_cast<Collider*>(object.getUserPointer());
        };
        const btManifoldPoint& point = manifold.getContactPoint(0);
        Collider &a = *colliderOf(*manifold.getBody0(), point.m_partId0),
                 &b = *colliderOf(*manifold.getBody1(), point.m_partId1);
        if (!((HooksFor(a) | HooksFor(b)) & collisionHooks)) continue;
        AddTouch(a, b, 0, &manifold);
        const auto wallOf = [](const Collider& collider, int index) {
            return collider.native->solid.kind == detail::Solid::Kind::Joined ? index : 0;
        };
        // Only one of them can be a joined collider, as the other one moves.
        added.back().wall = wallOf(a, point.m_index0) + wallOf(b, point.m_index1);
        auto velocityOf = [](const btCollisionObject& object, const Collider& collider) {
            const btRigidBody* rigid = btRigidBody::upcast(&object);
            if (rigid) return FromBullet(rigid->getLinearVelocity());
            return collider.native->character ? collider.native->character->Velocity() : Vector3::Zero;
        };
        const Vector3 way = velocityOf(*manifold.getBody1(), b) - velocityOf(*manifold.getBody0(), a);
        added.back().velocity = a.Id() < b.Id() ? way : -way;
        added.back().atRest = AreAsleep(manifold) && !a.native->character && !b.native->character;
    }
}

void PhysicsWorld::Native::ReadPoints(Touch& touch) {
    const btPersistentManifold& manifold = *touch.manifold;
    touch.points.clear();
    touch.impulse = Vector3::Zero;
    const bool inOrder = manifold.getBody0() == &touch.a.collider->native->Object();
    for (int i = 0; i < manifold.getNumContacts(); ++i) {
        const btManifoldPoint& point = manifold.getContactPoint(i);
        // Bullet also keeps points where the surfaces are still a little apart. They count once an impulse acts there.
        if (point.getAppliedImpulse() <= 0 && point.getDistance() > 0.002f) continue;
        const Vector3 normal = FromBullet(point.m_normalWorldOnB) * (inOrder ? 1.0f : -1.0f);
        touch.points.push_back({FromBullet(point.getPositionWorldOnB()), normal});
        touch.impulse += normal * point.getAppliedImpulse();
    }
}

// Lists the touches of this step by key, after solving.
void PhysicsWorld::Native::FinishTouches() {
    for (Touch& touch : added) {
        if (!touch.manifold) continue;
        ReadPoints(touch);
        touch.atRest = touch.atRest && AreAsleep(*touch.manifold);  // the solver may have woken them
    }
    std::erase_if(added, [](const Touch& touch) { return touch.manifold && touch.points.empty(); });
    // Prefers the contacts that Bullet has found to those of NoteMeeting.
    std::sort(added.begin(), added.end(),
              [](const Touch& a, const Touch& b) { return a == b ? a.manifold && !b.manifold : a < b; });
    added.erase(std::unique(added.begin(), added.end()), added.end());
    touches.swap(added);
    added.clear();
    for (size_t i = 0; i < touches.size(); ++i)
        if (touches[i].manifold) touches[i].manifold->m_companionIdA = int(i);

    if (woken.empty()) return;
    std::move(woken.begin(), woken.end(), std::back_inserter(earlier));
    woken.clear();
    std::sort(earlier.begin(), earlier.end());
}

void PhysicsWorld::Native::RaiseContacts() {
    if (touches.empty() && earlier.empty()) return;
    // Reports exits before entries: an object that goes from one trigger straight to the next first hears that it left.
    auto now = touches.begin();
    for (const Touch& touch : earlier) {
        while (now != touches.end() && *now < touch) ++now;
        if (now == touches.end() || touch < *now)
            Tell(touch, touch.key & triggerKey ? Hook::OnTriggerExit : Hook::OnCollisionExit);
    }
    auto before = earlier.begin();
    for (const Touch& touch : touches) {
        while (before != earlier.end() && *before < touch) ++before;
        const bool stays = before != earlier.end() && *before == touch && before->a.stay == touch.a.stay &&
                           before->b.stay == touch.b.stay;
        if (touch.key & triggerKey)
            Tell(touch, stays ? Hook::OnTriggerStay : Hook::OnTriggerEnter);
        else if (!stays)
            Tell(touch, Hook::OnCollisionEnter);
        else if (!touch.atRest)
            Tell(touch, Hook::OnCollisionStay);
    }
}

void PhysicsWorld::Native::Tell(const Touch& touch, Hook hook) {
    // An earlier notice of this step may have switched one of the colliders off, or destroyed it.
    auto isThere = [](const Touch::Side& side) {
        const Collider* collider = side.collider.Get();
        return collider && !collider->IsDestroying() && collider->native && collider->native->stay == side.stay;
    };
    auto tellSide = [&](const Touch::Side& ownSide, const Touch::Side& otherSide, float side) {
        if (!isThere(ownSide) || !isThere(otherSide)) return;
        const Ref<Collider>&own = ownSide.collider, &other = otherSide.collider;
        if (!(HooksFor(*own) & Bit(hook))) return;
        if (!(touch.key & triggerKey)) {
            collision.ownCollider = own;
            collision.collider = other;
            collision.ownBody = own->native->body;
            collision.body = other->native->body;
            collision.relativeVelocity = touch.velocity * side;
            collision.impulse = touch.impulse * side;
            collision.contacts.clear();
            if (hook != Hook::OnCollisionExit) collision.contacts = touch.points;
            for (ContactPoint& contact : collision.contacts) contact.normal *= side;
        }
        auto notify = [&](Component& component) {
            if (!isThere(ownSide) || !isThere(otherSide)) return;
            switch (hook) {
                case Hook::OnTriggerEnter: return component.OnTriggerEnter(*other);
                case Hook::OnTriggerStay: return component.OnTriggerStay(*other);
                case Hook::OnTriggerExit: return component.OnTriggerExit(*other);
                case Hook::OnCollisionEnter: return component.OnCollisionEnter(collision);
                case Hook::OnCollisionStay: return component.OnCollisionStay(collision);
                default: return component.OnCollisionExit(collision);
            }
        };
        GameObject& object = own->gameObject;
        Body* body = own->native->body;
        GameObject* above = body && &body->gameObject != &object ? &body->gameObject : nullptr;
        const Ref<GameObject> aboveRef(above);
        object.Notify(hook, std::ref(notify));  // std::ref avoids taking memory
        if (aboveRef) aboveRef->Notify(hook, std::ref(notify));
    };
    tellSide(touch.a, touch.b, 1);
    tellSide(touch.b, touch.a, -1);
}

GameObject& Collision::Object() const { return body ? body->gameObject : collider->gameObject; }

}  // namespace engine
