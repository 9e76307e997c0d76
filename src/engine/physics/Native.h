#pragma once

#include <btBulletDynamicsCommon.h>

#include <algorithm>
#include <bitset>
#include <cmath>
#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/physics/Body.h"
#include "engine/physics/Broadphase.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Collision.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/Solid.h"

// What the physics keeps about live objects, over Bullet. Only the sources of this folder include it.
namespace engine {

class Joint;
class MeshCollider;
class Rope;
class Wheel;

namespace detail {

// Things that wait for the next sync, each once. They may leave at any time.
template <class T> class Pending {
public:
    // `slot` belongs to the item and is -1 while it does not wait.
    void Add(T& item, int& slot) {
        if (slot >= 0) return;
        slot = int(entries.size());
        entries.push_back({&item, &slot});
    }
    void Remove(int& slot) {
        if (slot >= 0) entries[slot] = {};
        slot = -1;
    }
    bool IsEmpty() const { return entries.empty(); }
    // What `handle` adds meanwhile is handled too.
    template <class Handle> void TakeEach(Handle handle) {
        for (size_t i = 0; i < entries.size(); ++i) {
            const Entry entry = entries[i];
            if (!entry.item) continue;
            *entry.slot = -1;
            handle(*entry.item);
        }
        entries.clear();
    }

private:
    struct Entry {
        T* item = nullptr;
        int* slot = nullptr;
    };
    std::vector<Entry> entries;
};

// What a collision object stands for; kept in its user index. Its user pointer is a Body for Shape, else a Collider.
enum class Role { Shape, Scenery, Trigger, Character };
inline Role RoleOf(const btCollisionObject& object) { return Role(object.getUserIndex()); }
// Whether it is a body, or the trigger of one; the second user index of triggers tells it.
inline bool GoesWithBody(const btCollisionObject& object) {
    return RoleOf(object) == Role::Shape || (RoleOf(object) == Role::Trigger && object.getUserIndex2() == 1);
}

inline float Largest(Vector3 scale) { return std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)}); }

// Somebody whom animation moves: kinematic bodies below one another. A crowd has thousands of limbs, and hardly any of
// them touches something. So the physics learns where they are only once something comes near.
struct Figure {
    std::vector<Body*> limbs;  // all others are below the first
    bool late = false;         // some have moved since the physics heard of them
    float reach = 0;           // see Measure
    Bounds known;              // where the physics has them, and on which layers
    uint32_t layers = 0;

    const Transform& First() const { return limbs.front()->transform; }
    // How far from the first limb anything of them can be, however they turn.
    float Reach() const { return reach * Largest(First().LossyScale()); }
};

inline Bounds BoxOf(const btBroadphaseProxy& proxy) {
    return Bounds::FromMinMax(FromBullet(proxy.m_aabbMin), FromBullet(proxy.m_aabbMax));
}

}  // namespace detail

struct Collider::Native {
    explicit Native(PhysicsWorld& physics) : physics(physics) {}

    // That place and solid are relative to: the object of its body, or the world.
    Pose Frame() const;
    btCollisionObject& Object();  // the Bullet object of its body, or its own if it has no body
    void MakeShape(Collider& collider);
    void MakeObject(Collider& collider, detail::Role role);

    PhysicsWorld& physics;
    const int stay = ++lastStay;               // tells this time of being enabled from others
    CharacterController* character = nullptr;  // itself, when it is one
    Body* body = nullptr;                      // the body that it belongs to
    Place place;
    detail::Solid solid;
    uint32_t meshVersion = 0;
    std::unique_ptr<btCollisionShape> shape;
    std::unique_ptr<btCollisionObject> object;  // unless it is part of the body's shape
    btBroadphaseProxy* scenery = nullptr;       // in its place until somebody needs the object
    int part = 0;                               // its place in Body::Native::colliders
    int pendingSlot = -1;

private:
    static inline int lastStay = 0;
};

struct Body::Native {
    Native(PhysicsWorld& physics, btCollisionShape& shape) : physics(physics), rigid(1, nullptr, &shape) {}

    void SetRestless();
    void NoteRest(float seconds);
    const Pose& ObjectPose() const { return current; }
    void ReadPose() { current = detail::FromBullet(rigid.getWorldTransform()) * frameBack; }

    PhysicsWorld& physics;
    btRigidBody rigid;
    std::unique_ptr<btCompoundShape> compound;
    std::vector<Collider*> colliders;  // the colliders that make up its shape, by age
    std::vector<Collider*> followers;  // triggers and characters, which move along on their own
    btVector3 inertia{1, 1, 1};        // of one kilogram
    float radius = 1;                  // half of its smallest side
    float reach = 0;                   // how far its shape goes from the object's place, in the object's measures
    bool touching = false;             // something solid, in the last step
    int64_t stuckAt = -1;              // the last step in which it lay deep in another one
    bool hasWheels = false;
    int64_t leavesUntil = 0;  // the step until which a vehicle may still be on its way out of another
    Pose resting;             // where it has been, give or take a little,
    float restingFor = 0;     // for so many seconds
    Vector3 center;           // of mass, within the object
    Pose frame, frameBack;    // of the rigid body, which sits in the centre of mass, within the object
    Vector3 scale;            // of the object, when the shape was made
    uint32_t version = 0;     // of the transform when both agreed
    Pose target;              // of a kinematic body on its way
    bool moving = false;
    bool swept = false;                      // it was on its way in the last step, and has the speed of that
    Pose previous, current;                  // of the object, before and after the last step
    bool gliding = false;                    // is shown between its last two poses
    bool nested = false;                     // below another body's object
    bool listed = false;                     // in PhysicsWorld::Native::nested
    std::shared_ptr<detail::Figure> figure;  // the ragdoll that it is a limb of, if any
    bool late = false;                       // it has moved, and the physics has yet to hear where to
    int pendingSlot = -1;
};

inline Pose Collider::Native::Frame() const {
    if (!body || character) return {};
    return body->native->late ? body->transform.GetPose() : body->native->ObjectPose();
}

// Bullet's world with the parts of a step replaced that are ours: drag, top speeds, continuous detection, and handing
// over the poses, all in one pass.
class PhysicsWorld::Dynamics : public btDiscreteDynamicsWorld {
public:
    Dynamics(PhysicsWorld& physics, btDispatcher* dispatcher, btBroadphaseInterface* broadphase,
             btConstraintSolver* solver, btCollisionConfiguration* configuration);

    void Step(float seconds);
    void TakeGravity();

protected:
    void saveKinematicState(btScalar seconds) override;
    void predictUnconstraintMotion(btScalar seconds) override;
    void createPredictiveContacts(btScalar) override {}
    void updateAabbs() override {}  // they are always up to date, for the queries' sake
    void solveConstraints(btContactSolverInfo& info) override;
    void integrateTransforms(btScalar seconds) override;

private:
    PhysicsWorld& physics;
};

struct PhysicsWorld::Native {
    explicit Native(PhysicsWorld& physics);

    // --- Objects ---
    void Add(Body& body);
    void Remove(Body& body);
    void KindChanged(Body& body);  // between kinematic and not
    void FindNested(Body& body);
    void ListNested(Body& body);
    Pose& StartMoving(Body& body);     // the target of a kinematic body
    void Place(Collider& collider);    // finds its body and makes its shape
    void Release(Collider& collider);  // takes it out of the simulation
    void BuildShape(Body& body);
    void TakePose(Body& body);  // if its transform was moved
    void Teleport(Body& body);  // to where its transform is
    void ColliderMoved(Collider& collider);
    void MoveFollowers(Body& body);
    void WritePose(Body& body, const Pose& pose);
    void Insert(btCollisionObject& object, uint32_t layers);
    void TakeOut(btCollisionObject& object);
    enum class Part : char { Unknown, None, Body, Collider };
    Part PartOf(Component& component);
    void TransformMoved(Transform& transform, bool mayWait = true);
    void MakeShapes();  // for colliders that have changed
    void ShowPoses(float part);
    // The part of its way that a fast body can go before it hits something. A wall that it touches takes the speed
    // that leads into it.
    float FreePart(Body& body, float seconds);
    float FreePartOfVehicle(const Body& vehicle, float seconds);  // before a wall, or something frozen
    bool IsStoppedBy(const Body::Native& body, Collider& other);
    void WriteNested();
    void WakeAround(const btBroadphaseProxy& proxy);
    uint32_t Partners(uint32_t layers) const;
    uint32_t Partners(const btCollisionObject& object, uint32_t layers) const;

    // --- Figures ---
    void JoinFigure(Body& limb);
    void LeaveFigure(Body& limb);
    // Notes the reach of a figure, in its first limb's measures. Answers whether the physics knows how large it is.
    static bool Measure(detail::Figure& figure);
    static bool MayWait(const Body& limb);
    void Wait(Body& limb);  // until something comes near
    void CatchUp(Body& limb);
    void CatchUp(detail::Figure& figure);
    // The colliders of those whom a query may meet. It leaves the physics as it is: else a fight would end otherwise
    // for each onlooker.
    template <class Distance> std::vector<Collider*> LateNear(uint32_t layers, Distance distance) const;
    std::vector<Collider*> LateAlong(const Ray& ray, float radius, float distance, uint32_t layers) const;
    std::vector<Collider*> LateWithin(const Bounds& bounds, uint32_t layers) const;
    void CatchUpWhereTheyTouch();  // before a step

    // --- Queries ---
    template <class Visit>
    static void VisitColliders(const btBroadphaseProxy& proxy, uint32_t layers, bool withTriggers, Visit visit);
    // The visitor may shorten the distance.
    template <class Visit>
    void VisitAlong(const Ray& ray, float radius, const float& distance, uint32_t layers, bool withTriggers,
                    Visit visit);
    template <class Visit>
    void VisitWithin(const Bounds& bounds, uint32_t layers, bool withTriggers, Visit visit, bool onlyStill = false,
                     int mostBodies = INT_MAX);
    using Accept = std::function<bool(Collider&)>;  // which colliders count
    // Where a ray, or a ball of this radius on its way, first meets one collider, or a part of it.
    static bool Meets(Collider& collider, const Ray& ray, float radius, float longest, RaycastHit& hit);
    static bool Meets(Collider& collider, const detail::Solid& part, const Pose& frame, const Ray& ray, float radius,
                      float longest, RaycastHit& hit);
    std::vector<RaycastHit> Cast(Ray ray, float radius, float distance, uint32_t layers, bool withTriggers, bool all,
                                 const Accept& accept = {});
    std::vector<Collider*> Overlapping(const detail::Solid& solid, uint32_t layers, bool withTriggers, size_t most);

    // --- Who touches whom ---
    struct Filter : btOverlapFilterCallback {
        bool needBroadphaseCollision(btBroadphaseProxy* proxyA, btBroadphaseProxy* proxyB) const override;
    };
    struct Dispatcher : btCollisionDispatcher {
        using btCollisionDispatcher::btCollisionDispatcher;
        bool needsResponse(const btCollisionObject* a, const btCollisionObject* b) override;  // or only feel each other
    };
    // Shifts vehicles out of what they have driven into. Speed, which parts all else, would throw them into the air.
    struct Solver : btSequentialImpulseConstraintSolver {
        void convertContacts(btPersistentManifold** manifolds, int count, const btContactSolverInfo& info) override;
        static bool AreShifted(const btPersistentManifold& touch);
    };
    bool MayTouch(const Collider& a, const Collider& b) const;
    bool IsIgnored(const Collider& a, const Collider& b) const;
    void FilterAgain(btCollisionObject& object);  // after a rule about it changed
    void FilterAgain();
    static bool PartsMayTouch(const btCollisionShape* a, const btCollisionShape* b);
    static bool ContactAdded(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int,
                             const btCollisionObjectWrapper* b, int, int);
    static void HandlePair(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info);
    void Meet(btBroadphasePair& pair, Body::Native& a, Body::Native& b, const btDispatcherInfo& info);
    bool MayPart(Body::Native& a, Body::Native& b) const;
    // Whether they were put into one another and go through each other until they are apart.
    bool PassEachOther(const Body::Native& a, const Body::Native& b);

    // --- Contacts ---
    // Two colliders that touch; a has the smaller id.
    struct Touch {
        struct Side {
            Ref<Collider> collider;
            int stay = 0;  // see Collider::Native
        };
        uint64_t key = 0;
        int wall = 0;  // of a joined collider: who lies on its floor hears of the wall that he runs into
        Side a, b;
        btPersistentManifold* manifold = nullptr;  // valid during the step; none for triggers
        Vector3 velocity;                          // of b against a, before solving
        Vector3 impulse;                           // on a
        std::vector<ContactPoint> points;          // normals towards a
    };
    static HookSet HooksFor(const Collider& collider);  // of its object and its body's
    static bool HearsOfTrigger(const Collider& own, const Collider& other);
    void AddTouch(Collider& a, Collider& b, uint64_t kind, btPersistentManifold* manifold);
    void TestTrigger(const btCollisionObject& trigger, const btCollisionObject& other);
    void CollectTouches();
    void FinishTouches();
    void RaiseContacts();
    void Tell(const Touch& touch, Hook hook);

    World& world;
    PhysicsWorld& physics;
    btDefaultCollisionConfiguration configuration;
    Dispatcher dispatcher;
    detail::Broadphase broadphase;
    Solver solver;
    Dynamics dynamics;
    Filter filter;
    btEmptyShape nothing;

    detail::Pending<Collider> colliders;
    detail::Pending<Body> bodies;
    std::vector<Body*> nested;  // those that the physics moves: none of a crowd that stands. Parents first
    bool nestedSorted = true;
    std::vector<Body*> moving;   // kinematic bodies with a target
    std::vector<Body*> swept;    // those that had one in the last step
    std::vector<Body*> gliding;  // interpolated bodies that moved in the last step
    std::vector<detail::Figure*> late;
    uint32_t lateLayers = 0;  // on which there may be some
    std::vector<Part> parts;  // by type of component
    std::vector<MeshCollider*> meshes;
    std::vector<Wheel*> wheels;
    std::vector<Joint*> joints;
    std::vector<Rope*> ropes;

    std::unordered_map<uint64_t, std::pair<Ref<Collider>, Ref<Collider>>> ignored;
    size_t ignoredLimit = 256;
    std::bitset<65536> ignores;  // the marks of such pairs: tells nearly all others apart without a search

    std::vector<Touch> touches, earlier;  // of the last step and the one before, by key
    double lastStep = 0;
    int64_t steps = 0;
    int stuckContacts = 0;  // in this step, of bodies that lie in one another
};

// Calls visit(collider) for the colliders of an object of the broadphase that the query looks for.
template <class Visit>
void PhysicsWorld::Native::VisitColliders(const btBroadphaseProxy& proxy, uint32_t layers, bool withTriggers,
                                          Visit visit) {
    if (!(uint32_t(proxy.m_collisionFilterGroup) & layers)) return;
    if (!proxy.m_clientObject) return visit(detail::Broadphase::SceneryOf(proxy));
    const auto& object = *static_cast<btCollisionObject*>(proxy.m_clientObject);
    if (detail::RoleOf(object) == detail::Role::Shape) {
        const Body::Native& body = *static_cast<Body*>(object.getUserPointer())->native;
        if (body.late) return;  // it is elsewhere by now, see LateAlong
        for (Collider* collider : body.colliders)
            if (layers >> collider->Layer() & 1) visit(*collider);
    } else if (withTriggers || detail::RoleOf(object) != detail::Role::Trigger) {
        visit(*static_cast<Collider*>(object.getUserPointer()));
    }
}

template <class Visit>
void PhysicsWorld::Native::VisitAlong(const Ray& ray, float radius, const float& distance, uint32_t layers,
                                      bool withTriggers, Visit visit) {
    if (layers & lateLayers)
        for (Collider* collider : LateAlong(ray, radius, distance, layers)) visit(*collider);
    broadphase.Along(detail::ToBullet(ray.origin), detail::ToBullet(ray.direction), {radius, radius, radius}, distance,
                     layers, withTriggers,
                     [&](const btBroadphaseProxy& proxy) { VisitColliders(proxy, layers, withTriggers, visit); });
}

template <class Visit>
void PhysicsWorld::Native::VisitWithin(const Bounds& bounds, uint32_t layers, bool withTriggers, Visit visit,
                                       bool onlyStill, int mostBodies) {
    if (layers & lateLayers)
        for (Collider* collider : LateWithin(bounds, layers)) visit(*collider);
    broadphase.Within(
        detail::ToBullet(bounds.Min()), detail::ToBullet(bounds.Max()), layers, withTriggers,
        [&](const btBroadphaseProxy& proxy) { VisitColliders(proxy, layers, withTriggers, visit); }, onlyStill,
        mostBodies);
}

}  // namespace engine
