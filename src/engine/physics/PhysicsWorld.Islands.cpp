#include <BulletCollision/CollisionDispatch/btSimulationIslandManager.h>

#include <algorithm>

#include "engine/physics/Native.h"

// Finds the islands: groups of bodies that lie against each other, and so fall asleep and wake together.
//
// Bullet would look through all bodies, pairs and contacts several times a step. In a town of thousands of things
// nearly all of them sleep. So Bullet is shown only those that take part in the step: the bodies that are awake, and
// those that they may wake.
namespace engine {

using detail::Role;
using detail::RoleOf;

// The two objects of a pair: their boxes overlap, so they may touch.
static btCollisionObject& First(const btBroadphasePair& pair) {
    return *static_cast<btCollisionObject*>(pair.m_pProxy0->m_clientObject);
}
static btCollisionObject& Second(const btBroadphasePair& pair) {
    return *static_cast<btCollisionObject*>(pair.m_pProxy1->m_clientObject);
}

// A free body that takes part has the number of its island; all other objects have none.
static bool IsFreeAndTakesPart(const btCollisionObject& object) { return object.getIslandTag() >= 0; }
static bool TakesPart(const btCollisionObject& object) { return object.isActive() || IsFreeAndTakesPart(object); }
static bool TakesPart(const btBroadphasePair& pair) {
    const btCollisionObject &a = First(pair), &b = Second(pair);
    // A character is never awake for Bullet, but it tells whom it touches.
    return RoleOf(a) != Role::Trigger && RoleOf(b) != Role::Trigger &&
           (TakesPart(a) || TakesPart(b) || RoleOf(a) == Role::Character || RoleOf(b) == Role::Character);
}

// Whether nothing happens to the object while nobody comes to it. Triggers and characters always look around.
static bool Rests(const btCollisionObject& object) {
    constexpr int looksAround = btCollisionObject::CF_NO_CONTACT_RESPONSE | btCollisionObject::CF_CHARACTER_OBJECT;
    return !object.isActive() && !(object.getCollisionFlags() & looksAround);
}

// Whether the object is a kinematic body that moves, such as a platform or the hand of a person who stands.
static bool Pushes(const btCollisionObject& object) { return object.isKinematicObject() && object.isActive(); }

void PhysicsWorld::Dynamics::Step(float seconds) {
    saveKinematicState(seconds);
    everyBody.copyFromArray(m_nonStaticRigidBodies);
    everyTie.copyFromArray(m_constraints);
    ShowBodies();
    applyGravity();
    getSolverInfo().m_erp2 = detail::PerStep(0.2f);
    internalSingleStepSimulation(seconds);
    clearForces();
    m_nonStaticRigidBodies.copyFromArray(everyBody);
    m_constraints.copyFromArray(everyTie);
    for (btCollisionObject* body : free) body->setIslandTag(-1);
}

// Lets Bullet see the bodies that take part.
void PhysicsWorld::Dynamics::ShowBodies() {
    m_nonStaticRigidBodies.resize(0);
    for (int i = 0; i < everyBody.size(); ++i)
        if (TakesPart(*everyBody[i])) m_nonStaticRigidBodies.push_back(everyBody[i]);
}

// Returns whether the bodies of a pair really touch. Their boxes may overlap before they do.
static bool HaveContacts(const btBroadphasePair& pair) {
    btManifoldArray contacts;
    if (pair.m_algorithm) pair.m_algorithm->getAllContactManifolds(contacts);
    for (int i = 0; i < contacts.size(); ++i)
        if (contacts[i]->getNumContacts() > 0) return true;
    return false;
}

// Whether one of the pair is a surface and has no triangle near the other, so that they can't touch. All cars of a town
// are within the bounds of its ground, and Bullet would search that for each part of each car. It handles a new pair
// once, as the solver goes through contacts in the order in which Bullet has met the pairs.
bool PhysicsWorld::Native::Dispatcher::AreApart(const btBroadphasePair& pair) {
    const auto isAway = [](const btBroadphaseProxy& surface, const btBroadphaseProxy& other) {
        const auto& object = *static_cast<btCollisionObject*>(surface.m_clientObject);
        if (RoleOf(object) != Role::Scenery) return false;
        const Collider::Native& own = *static_cast<Collider*>(object.getUserPointer())->native;
        return own.solid.IsSurfaceAwayFrom(own.Frame(), detail::BoxOf(other));
    };
    return pair.m_algorithm && (isAway(*pair.m_pProxy0, *pair.m_pProxy1) || isAway(*pair.m_pProxy1, *pair.m_pProxy0)) &&
           !HaveContacts(pair);
}

void PhysicsWorld::Native::Dispatcher::dispatchAllCollisionPairs(btOverlappingPairCache* cache,
                                                                 const btDispatcherInfo& info, btDispatcher*) {
    pairs.clear();
    btBroadphasePair* all = cache->getOverlappingPairArrayPtr();
    for (int i = 0, count = cache->getNumOverlappingPairs(); i < count; ++i) {
        // HandleBodies still has work with sleeping bodies that are being pushed apart or pass through each other.
        if (Rests(First(all[i])) && Rests(Second(all[i])) && all[i].m_internalTmpValue == 0) continue;
        if (!AreApart(all[i])) HandlePair(all[i], *this, info);
        if (TakesPart(all[i])) pairs.push_back(&all[i]);
    }
}

// Lets a free body take part. Returns false if the object isn't one, or already does.
bool PhysicsWorld::Dynamics::Join(btCollisionObject& object) {
    if (!object.mergesSimulationIslands() || IsFreeAndTakesPart(object)) return false;
    object.setIslandTag(int(free.size()));
    free.push_back(&object);
    return true;
}

// Lets a body take part if it is awake, or if its neighbour may wake it: a free one that takes part, or a moving
// kinematic one that touches it.
bool PhysicsWorld::Dynamics::JoinNeighbour(const btBroadphasePair& pair) {
    const auto join = [&](btCollisionObject& body, const btCollisionObject& other) {
        if (!body.mergesSimulationIslands() || IsFreeAndTakesPart(body)) return false;
        return (body.isActive() || IsFreeAndTakesPart(other) || (Pushes(other) && HaveContacts(pair))) && Join(body);
    };
    return join(First(pair), Second(pair)) || join(Second(pair), First(pair));
}

// Lets all bodies take part that a joint ties to one that does.
bool PhysicsWorld::Dynamics::JoinTied() {
    bool found = false;
    for (int i = 0; i < everyTie.size(); ++i) {
        btRigidBody &a = everyTie[i]->getRigidBodyA(), &b = everyTie[i]->getRigidBodyB();
        if (IsFreeAndTakesPart(a) != IsFreeAndTakesPart(b)) found |= Join(a) || Join(b);
    }
    return found;
}

// Finds the bodies that take part: those that are awake, all that lie against them or are tied to them, and so on.
void PhysicsWorld::Dynamics::FindParticipants() {
    free.clear();
    for (int i = 0; i < m_nonStaticRigidBodies.size(); ++i) Join(*m_nonStaticRigidBodies[i]);
    auto& pairs = physics.native->dispatcher.pairs;
    bool found = JoinTied();
    for (const btBroadphasePair* pair : pairs) found |= JoinNeighbour(*pair);
    if (!found) return;  // nothing that is awake has come to something that sleeps: the usual case

    // All bodies that lie against each other form a group, and each group takes part as a whole.
    const auto& all = physics.native->broadphase.getOverlappingPairCache()->getOverlappingPairArray();
    m_islandManager->initUnionFind(getNumCollisionObjects());
    btUnionFind& groups = m_islandManager->getUnionFind();
    const auto unite = [&](const btCollisionObject& a, const btCollisionObject& b) {
        if (a.mergesSimulationIslands() && b.mergesSimulationIslands())
            groups.unite(a.getWorldArrayIndex(), b.getWorldArrayIndex());
    };
    for (int i = 0; i < all.size(); ++i) unite(First(all[i]), Second(all[i]));
    for (int i = 0; i < everyTie.size(); ++i) unite(everyTie[i]->getRigidBodyA(), everyTie[i]->getRigidBodyB());
    std::vector<char> isGroupAwake(getNumCollisionObjects(), false);
    for (const btCollisionObject* body : free) isGroupAwake[groups.find(body->getWorldArrayIndex())] = true;
    for (int i = 0; i < everyBody.size(); ++i)
        if (isGroupAwake[groups.find(everyBody[i]->getWorldArrayIndex())]) Join(*everyBody[i]);
    pairs.clear();
    for (int i = 0; i < all.size(); ++i)
        if (TakesPart(all[i])) pairs.push_back(&all[i]);
    ShowBodies();
}

// Puts limbs of standing actors to sleep that press into nothing. They sway with each breath, and would keep awake for
// ever what lies against them.
void PhysicsWorld::Native::Dispatcher::RestLimbs() {
    constexpr float pressing = 0.04f;  // metres
    std::unordered_map<btCollisionObject*, float> depths;
    btManifoldArray contacts;
    for (const btBroadphasePair* pair : pairs) {
        for (btCollisionObject* each : {&First(*pair), &Second(*pair)}) {
            if (!Pushes(*each) || !static_cast<Body*>(each->getUserPointer())->native->figure) continue;
            float& depth = depths[each];
            contacts.resize(0);
            if (pair->m_algorithm) pair->m_algorithm->getAllContactManifolds(contacts);
            for (int i = 0; i < contacts.size(); ++i)
                for (int point = 0; point < contacts[i]->getNumContacts(); ++point)
                    depth = std::max(depth, -contacts[i]->getContactPoint(point).getDistance());
        }
    }
    for (const auto& [limb, depth] : depths)
        if (depth < pressing) limb->forceActivationState(ISLAND_SLEEPING);
}

void PhysicsWorld::Dynamics::calculateSimulationIslands() {
    physics.native->dispatcher.RestLimbs();
    FindParticipants();
    std::ranges::sort(free, {}, [](const btCollisionObject* body) { return body->getWorldArrayIndex(); });
    for (size_t i = 0; i < free.size(); ++i) free[i]->setIslandTag(int(i));

    m_islandManager->initUnionFind(int(free.size()));
    btUnionFind& islands = m_islandManager->getUnionFind();
    const auto unite = [&](const btCollisionObject& a, const btCollisionObject& b) {
        if (IsFreeAndTakesPart(a) && IsFreeAndTakesPart(b)) islands.unite(a.getIslandTag(), b.getIslandTag());
    };
    Native::Dispatcher& dispatcher = physics.native->dispatcher;
    for (const btBroadphasePair* pair : dispatcher.pairs) unite(First(*pair), Second(*pair));
    m_constraints.resize(0);
    for (int i = 0; i < everyTie.size(); ++i) {
        const btRigidBody &a = everyTie[i]->getRigidBodyA(), &b = everyTie[i]->getRigidBodyB();
        if (!IsFreeAndTakesPart(a) && !IsFreeAndTakesPart(b)) continue;
        m_constraints.push_back(everyTie[i]);
        if (everyTie[i]->isEnabled()) unite(a, b);
    }
    for (size_t i = 0; i < free.size(); ++i) {
        free[i]->setIslandTag(islands.find(int(i)));
        islands.getElement(int(i)).m_sz = free[i]->getWorldArrayIndex();  // Bullet expects it there
    }
    dispatcher.ListManifolds();
}

// Lists the contacts of the pairs that take part.
void PhysicsWorld::Native::Dispatcher::ListManifolds() {
    btManifoldArray found;
    for (const btBroadphasePair* pair : pairs)
        if (pair->m_algorithm) pair->m_algorithm->getAllContactManifolds(found);
    manifolds.clear();
    for (int i = 0; i < found.size(); ++i) {
        native.EndRest(*found[i]);
        // Bullet would wake a body as soon as a moving kinematic one comes near it.
        const bool isPushed = Pushes(*found[i]->getBody0()) || Pushes(*found[i]->getBody1());
        if (found[i]->getNumContacts() > 0 || !isPushed) manifolds.push_back(found[i]);
    }
    std::ranges::sort(manifolds, {}, &btPersistentManifold::m_index1a);  // the order in which Bullet has them
}

void PhysicsWorld::Native::Dispatcher::releaseManifold(btPersistentManifold* manifold) {
    native.Forget(*manifold);
    btCollisionDispatcher::releaseManifold(manifold);
}

void PhysicsWorld::Dynamics::solveConstraints(btContactSolverInfo& info) {
    physics.native->CollectTouches();
    btDiscreteDynamicsWorld::solveConstraints(info);
    physics.native->FinishTouches();
}

}  // namespace engine
