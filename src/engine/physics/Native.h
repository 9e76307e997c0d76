#pragma once

#include <btBulletDynamicsCommon.h>

#include <algorithm>
#include <bitset>
#include <cmath>
#include <functional>
#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/base/Clock.h"
#include "engine/physics/Body.h"
#include "engine/physics/Broadphase.h"
#include "engine/physics/CharacterController.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Collision.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/physics/Solid.h"

// The engine's data about live physics objects, beside Bullet's own. Only the sources of this folder include it.
namespace engine {

class Joint;
class MeshCollider;
class Rope;
class Wheel;

namespace detail {

// Returns which part of an overlap, or of a torn joint, this physics step puts right if a usual one would put right
// `part`. Slow motion has shorter steps, and would otherwise fling the bodies apart.
inline float PerStep(float part) { return part * (Time().PhysicsStep() / 0.02f); }

// A list of items that wait for the next sync. Each is in it only once, and can be removed at any time.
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
    // Also handles the items that `handle` adds meanwhile.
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

// The role of a Bullet object, kept in its user index. Its user pointer is a Body for Shape, otherwise a Collider.
enum class Role { Shape, Scenery, Trigger, Character };
inline Role RoleOf(const btCollisionObject& object) { return Role(object.getUserIndex()); }
// Whether the object is a body or the trigger of one; a trigger's second user index tells it.
inline bool GoesWithBody(const btCollisionObject& object) {
    return RoleOf(object) == Role::Shape || (RoleOf(object) == Role::Trigger && object.getUserIndex2() == 1);
}

inline float Largest(Vector3 scale) { return std::max({std::abs(scale.x), std::abs(scale.y), std::abs(scale.z)}); }

// An actor whom animation moves: kinematic bodies, called limbs, below one another. A crowd has thousands of limbs, and
// hardly any of them touches something. So the physics learns where they are only once something comes near.
struct Figure {
    std::vector<Body*> limbs;  // all others are below the first
    bool late = false;         // some limbs have moved, but the physics still has their old poses
    float reach = 0;           // see Measure
    Bounds known;              // where the physics has the limbs; `layers` are the layers that they are on
    uint32_t layers = 0;

    const Transform& First() const { return limbs.front()->transform; }
    // Metres from the first limb within which all of them are, however they turn.
    float Reach() const { return reach * Largest(First().LossyScale()); }
};

inline Bounds BoxOf(const btBroadphaseProxy& proxy) {
    return Bounds::FromMinMax(FromBullet(proxy.m_aabbMin), FromBullet(proxy.m_aabbMax));
}

}  // namespace detail

struct Collider::Native {
    explicit Native(PhysicsWorld& physics) : physics(physics) {}

    // The frame to which `place` and `solid` are relative: the object of its body, or the world.
    Pose Frame() const;
    btCollisionObject& Object();  // the Bullet object of its body, or its own if it has no body
    void MakeShape(Collider& collider);
    void MakeObject(Collider& collider, detail::Role role);

    PhysicsWorld& physics;
    const int stay = ++lastStay;  // number of this period of being enabled, which tells it from other periods
    CharacterController* character = nullptr;  // the collider itself if it is a character, otherwise null
    Body* body = nullptr;                      // the body that it belongs to, or null
    Place place;
    detail::Solid solid;
    uint32_t meshVersion = 0;
    std::unique_ptr<btCollisionShape> shape;
    std::unique_ptr<btCollisionObject> object;  // null while it is part of the body's shape
    btBroadphaseProxy* scenery = nullptr;       // stands in for `object` until that is needed
    int part = 0;                               // index of this collider in Body::Native::colliders
    int pendingSlot = -1;

private:
    static inline int lastStay = 0;
};

struct Body::Native {
    Native(PhysicsWorld& physics, btCollisionShape& shape) : physics(physics), rigid(1, nullptr, &shape) {}

    void SetRestless();
    void NoteRest(float seconds);
    void NoteSupport(const btPersistentManifold& touch);
    btVector3 FallingAxis() const;
    const Pose& ObjectPose() const { return current; }
    void ReadPose() { current = detail::FromBullet(rigid.getWorldTransform()) * frameBack; }

    PhysicsWorld& physics;
    btRigidBody rigid;
    std::unique_ptr<btCompoundShape> compound;
    std::vector<Collider*> colliders;  // the colliders that make up its shape, by age
    std::vector<Collider*> followers;  // triggers and characters, which move along on their own
    btVector3 inertia{1, 1, 1};        // moments of inertia, for a mass of one kilogram
    float radius = 1;                  // half of its smallest side
    float reach = 0;        // how far its shape reaches from the object's position, in the object's own units
    bool touching = false;  // whether it touched something solid in the last step
    // Points at which the ground or other things bore it in the last step: metres from its centre of mass, seen from
    // above. Empty while it turns fast.
    std::vector<btVector3> support;
    bool isHeld = false;   // whether something also touched it from the side or from above
    int64_t stuckAt = -1;  // the last step in which it lay deep in another body
    bool hasWheels = false;
    int64_t leavesUntil = 0;  // the step until which a vehicle may still be on its way out of another one
    Pose resting;             // the pose near which it has stayed
    float restingFor = 0;     // seconds for which it has stayed there
    Vector3 center;           // centre of mass within the object
    // Pose of the rigid body, which sits in the centre of mass, within the object; and its inverse.
    Pose frame, frameBack;
    Vector3 scale;               // scale of the object when the shape was made
    uint32_t version = 0;        // the transform's version when the physics last had the same pose
    btVector3 pushing{0, 0, 0};  // see Body::SetPushingVelocity
    Pose target;                 // where a kinematic body moves in the next step, if `moving`
    bool moving = false;
    bool swept = false;                      // still has the speed of a move to `target` in the last step
    Pose previous, current;                  // pose of the object before and after the last step
    bool gliding = false;                    // the object is shown between its last two poses at the moment
    bool nested = false;                     // below another body's object
    bool listed = false;                     // PhysicsWorld::Native::nested has it
    std::shared_ptr<detail::Figure> figure;  // the figure that it is a limb of, or null
    bool late = false;                       // the object has moved, but physics still has the old pose
    int pendingSlot = -1;
};

inline Pose Collider::Native::Frame() const {
    if (!body || character) return {};
    return body->native->late ? body->transform.GetPose() : body->native->ObjectPose();
}

// Bullet's world, with our own code for some parts of a step: drag, top speeds, continuous detection and writing the
// poses, all in one pass.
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
    void updateAabbs() override {}  // not needed: the boxes are always up to date, as queries need them
    void calculateSimulationIslands() override;
    void solveConstraints(btContactSolverInfo& info) override;
    void integrateTransforms(btScalar seconds) override;

private:
    void ShowBodies();
    bool Join(btCollisionObject& object);
    bool JoinNeighbour(const btBroadphasePair& pair);
    bool JoinTied();
    void FindParticipants();

    PhysicsWorld& physics;
    // All bodies and joints. During a step, Bullet's own lists hold only those that take part in it.
    btAlignedObjectArray<btRigidBody*> everyBody;
    btAlignedObjectArray<btTypedConstraint*> everyTie;
    std::vector<btCollisionObject*> free;  // the bodies that take part, without the kinematic ones
};

struct PhysicsWorld::Native {
    explicit Native(PhysicsWorld& physics);

    // --- Objects ---
    void Add(Body& body);
    void Remove(Body& body);
    void KindChanged(Body& body);  // between kinematic and not
    void FindNested(Body& body);
    void ListNested(Body& body);
    Pose& StartMoving(Body& body);     // returns the target of a kinematic body, to be set
    void Place(Collider& collider);    // finds its body and makes its shape
    void Release(Collider& collider);  // takes it out of the simulation
    void BuildShape(Body& body);
    void TakePose(Body& body);  // if its transform was moved
    void Teleport(Body& body);  // moves the body to where its transform is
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
    // Returns the part of its way, 0 to 1, that a fast body can go in this step before it hits something. Takes away
    // speed that leads into a wall which it touches already.
    float FreePart(Body& body, float seconds);
    float FreeFall(Body& body, float seconds);              // the same for a falling body, up to the ground
    float FreePartOfVehicle(Body& vehicle, float seconds);  // the same, up to a wall or a frozen object
    bool IsStoppedBy(const Body::Native& body, Collider& other);
    void WriteNested();
    void WakeAround(const btBroadphaseProxy& proxy);
    uint32_t Partners(uint32_t layers) const;
    uint32_t Partners(const btCollisionObject& object, uint32_t layers) const;

    // --- Figures ---
    void JoinFigure(Body& limb);
    void LeaveFigure(Body& limb);
    // Updates the reach of a figure, in its first limb's own units. Returns false if the limbs have grown or shrunk
    // since the physics made their shapes.
    static bool Measure(detail::Figure& figure);
    static bool MayDeferPose(const Body& limb);
    void DeferPose(Body& limb);  // puts off telling the physics its new pose until something comes near
    void CatchUp(Body& limb);
    void CatchUp(detail::Figure& figure);
    // The colliders of late limbs that a query may meet. The physics keeps the old poses: if a query changed them, a
    // fight would go differently for each onlooker.
    template <class Distance> std::vector<Collider*> LateNear(uint32_t layers, Distance distance) const;
    std::vector<Collider*> LateAlong(const Ray& ray, float radius, float distance, uint32_t layers) const;
    std::vector<Collider*> LateWithin(const Bounds& bounds, uint32_t layers) const;
    void CatchUpWhereTheyTouch();  // before each step: updates the figures that something may touch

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
    using Accept = std::function<bool(Collider&)>;  // returns whether a search may find this collider
    // Finds where a ray, or a ball of this radius on its way, first meets one collider, or a part of it.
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
        Dispatcher(Native& native, btCollisionConfiguration* configuration)
            : btCollisionDispatcher(configuration), native(native) {}
        // Handles the pairs whose objects don't both sleep, and lists them without those of triggers.
        void dispatchAllCollisionPairs(btOverlappingPairCache* cache, const btDispatcherInfo& info,
                                       btDispatcher*) override;
        static bool AreApart(const btBroadphasePair& pair);
        // Returns false for two objects that only feel each other (see feltLayers): their contact pushes neither.
        bool needsResponse(const btCollisionObject* a, const btCollisionObject* b) override;
        int getNumManifolds() const override { return int(manifolds.size()); }
        btPersistentManifold* getManifoldByIndexInternal(int index) override { return manifolds[index]; }
        void releaseManifold(btPersistentManifold* manifold) override;
        void RestLimbs();
        void ListManifolds();

        Native& native;
        std::vector<const btBroadphasePair*> pairs;    // pairs that take part in the step, without those of triggers
        std::vector<btPersistentManifold*> manifolds;  // contacts of these pairs; Bullet's solver sees no others
    };
    // Shifts vehicles out of what they have driven into. All other things are parted by speed, which would throw
    // vehicles into the air.
    struct Solver : btSequentialImpulseConstraintSolver {
        void convertContacts(btPersistentManifold** manifolds, int count, const btContactSolverInfo& info) override;
        btScalar solveGroup(btCollisionObject** bodies, int bodyCount, btPersistentManifold** touches, int touchCount,
                            btTypedConstraint** ties, int tieCount, const btContactSolverInfo& info,
                            btIDebugDraw* drawer, btDispatcher* dispatcher) override;
        static bool IsVehicle(const btCollisionObject& object);
        static bool AreShifted(const btPersistentManifold& touch);
        void ConvertTouch(btPersistentManifold& touch, const btContactSolverInfo& info);
    };
    bool MayTouch(const Collider& a, const Collider& b) const;
    bool IsIgnored(const Collider& a, const Collider& b) const;
    void FilterAgain(btCollisionObject& object);  // after a rule about the object changed
    void FilterAgain();
    static bool PartsMayTouch(const btCollisionShape* a, const btCollisionShape* b);
    static bool ContactAdded(btManifoldPoint& point, const btCollisionObjectWrapper* a, int, int,
                             const btCollisionObjectWrapper* b, int, int);
    static void ContactEnded(btPersistentManifold* const& manifold);
    static void HandlePair(btBroadphasePair& pair, btCollisionDispatcher& dispatcher, const btDispatcherInfo& info);
    void HandleBodies(btBroadphasePair& pair, Body::Native& a, Body::Native& b, const btDispatcherInfo& info);
    bool MayPart(Body::Native& a, Body::Native& b) const;
    // Whether these bodies were put into one another and pass through each other until they are apart.
    bool PassEachOther(const Body::Native& a, const Body::Native& b);

    // --- Contacts ---
    // Two colliders that touch; a has the smaller id.
    struct Touch {
        struct Side {
            Ref<Collider> collider;
            int stay = 0;  // see Collider::Native
        };
        uint64_t key = 0;
        // Index of a part of a joined collider: a body that lies on its floor is still told about a wall that it hits.
        int wall = 0;
        Side a, b;
        btPersistentManifold* manifold = nullptr;  // null for triggers, and once Bullet has deleted it
        Vector3 velocity;                          // velocity of b against a, before solving
        Vector3 impulse;                           // on a
        std::vector<ContactPoint> points;          // normals towards a
        bool atRest = false;                       // both bodies sleep, and nobody is told that it lasts

        friend bool operator<(const Touch& a, const Touch& b) {
            return a.key != b.key ? a.key < b.key : a.wall < b.wall;
        }
        friend bool operator==(const Touch& a, const Touch& b) { return a.key == b.key && a.wall == b.wall; }
    };
    static HookSet HooksFor(const Collider& collider);  // hooks of its object and its body's object
    static bool HearsOfTrigger(const Collider& own, const Collider& other);
    void AddTouch(Collider& a, Collider& b, uint64_t kind, btPersistentManifold* manifold);
    void NoteMeeting(Collider& own, const RaycastHit& hit, Vector3 velocity);
    void TestTrigger(const btCollisionObject& trigger, const btCollisionObject& other);
    void LayToRest();
    void EndRest(const btPersistentManifold& manifold);
    void Forget(const btPersistentManifold& manifold);  // before Bullet deletes it
    void CollectTouches();
    static void ReadPoints(Touch& touch);  // reads the contact points and the impulse from Bullet
    void FinishTouches();
    void RaiseContacts();
    void Tell(const Touch& touch, Hook hook);

    World& world;
    PhysicsWorld& physics;

    // The lists of touches stand before the dispatcher, which still calls Forget while it is destroyed.
    std::vector<Touch> touches, earlier;  // of the last step and the one before, by key, without `resting`
    std::vector<Touch> added;             // found in this step, in no order
    // Touches of sleeping bodies, in no order. They stay as they are until EndRest moves them to `woken`. Reading
    // thousands of them anew would take most of a step.
    std::vector<Touch> resting, woken;

    btDefaultCollisionConfiguration configuration;
    Dispatcher dispatcher;
    detail::Broadphase broadphase;
    Solver solver;
    Dynamics dynamics;
    Filter filter;
    btEmptyShape nothing;

    detail::Pending<Collider> colliders;
    detail::Pending<Body> bodies;
    // Bodies below others that the physics moves, parents first; not the limbs of standing actors.
    std::vector<Body*> nested;
    bool nestedSorted = true;
    std::vector<Body*> moving;   // kinematic bodies with a target
    std::vector<Body*> swept;    // kinematic bodies that had a target in the last step
    std::vector<Body*> gliding;  // interpolated bodies that moved in the last step
    std::vector<detail::Figure*> late;
    uint32_t lateLayers = 0;  // the layers on which some of `late` may be
    std::vector<Part> parts;  // by type of component
    std::vector<MeshCollider*> meshes;
    uint32_t meshChanges = 0;  // Mesh::Changes when the physics last looked at them
    std::vector<Wheel*> wheels;
    std::vector<Joint*> joints;
    std::vector<Rope*> ropes;

    std::unordered_map<uint64_t, std::pair<Ref<Collider>, Ref<Collider>>> ignored;
    size_t ignoredLimit = 256;
    // The marks of ignored pairs (see MarkOf): nearly all other pairs need no search in `ignored`.
    std::bitset<65536> ignores;

    Collision collision;  // the notice that Tell gives, kept to use its memory again
    double lastStep = 0;
    int64_t steps = 0;
    int stuckContacts = 0;  // contact points in this step of bodies that lie in one another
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
        if (body.late) return;  // the physics has its old pose; LateAlong and LateWithin find it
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
