#include "engine/physics/Broadphase.h"

#include <utility>

#include "engine/physics/Native.h"

namespace engine::detail {

// Metres by which a box in the trees is larger than its object.
static constexpr float slack = 0.05f;

Broadphase::Tree& Broadphase::TreeFor(Kind kind, uint32_t layers) {
    for (Tree& tree : trees)
        if (tree.kind == kind && tree.layers == layers) return tree;
    return trees.emplace_back(kind, layers);
}

Broadphase::Proxy& Broadphase::Add(Proxy& proxy, Kind kind) {
    proxy.m_uniqueId = ++lastId;
    proxy.tree = &TreeFor(kind, uint32_t(proxy.m_collisionFilterGroup));
    proxy.leaf = proxy.tree->boxes.insert(btDbvtVolume::FromMM(proxy.m_aabbMin, proxy.m_aabbMax), &proxy);
    NoteMoved(proxy);
    return proxy;
}

btBroadphaseProxy& Broadphase::AddScenery(const btVector3& low, const btVector3& high, Collider& collider, int group,
                                          int mask) {
    auto* proxy = new Proxy(low, high, nullptr, group, mask);
    proxy->scenery = &collider;
    return Add(*proxy, Kind::Still);
}

btBroadphaseProxy* Broadphase::createProxy(const btVector3& low, const btVector3& high, int, void* client, int group,
                                           int mask, btDispatcher*) {
    const auto& object = *static_cast<btCollisionObject*>(client);
    const Role role = RoleOf(object);
    const bool still = role == Role::Scenery || (role == Role::Shape && object.isStaticOrKinematicObject());
    auto* proxy = new Proxy(low, high, client, group, mask);
    proxy->joinsHeaps = GoesWithBody(object);
    return &Add(*proxy, role == Role::Trigger     ? Kind::Trigger
                        : role == Role::Character ? Kind::Player
                        : still                   ? Kind::Still
                                                  : Kind::Free);
}

void Broadphase::destroyProxy(btBroadphaseProxy* given, btDispatcher* dispatcher) {
    auto& proxy = *static_cast<Proxy*>(given);
    if (proxy.movedSlot >= 0) moved[proxy.movedSlot] = nullptr;
    pairs.removeOverlappingPairsContainingProxy(&proxy, dispatcher);
    proxy.tree->boxes.remove(proxy.leaf);
    delete &proxy;
}

void Broadphase::setAabb(btBroadphaseProxy* given, const btVector3& low, const btVector3& high, btDispatcher*) {
    auto& proxy = *static_cast<Proxy*>(given);
    proxy.m_aabbMin = low;
    proxy.m_aabbMax = high;
    btDbvtVolume box = btDbvtVolume::FromMM(low, high);
    if (proxy.tree->boxes.update(proxy.leaf, box, slack)) NoteMoved(proxy);
}

void Broadphase::getAabb(btBroadphaseProxy* proxy, btVector3& low, btVector3& high) const {
    low = proxy->m_aabbMin;
    high = proxy->m_aabbMax;
}

void Broadphase::NoteMoved(Proxy& proxy) {
    if (proxy.movedSlot >= 0) return;
    proxy.movedSlot = int(moved.size());
    moved.push_back(&proxy);
}

void Broadphase::calculateOverlappingPairs(btDispatcher* dispatcher) {
    for (Tree& tree : trees) tree.boxes.optimizeIncremental(1);
    auto& all = pairs.getOverlappingPairArray();
    for (int i = all.size() - 1; i >= 0; --i) {
        const auto &a = *static_cast<Proxy*>(all[i].m_pProxy0), &b = *static_cast<Proxy*>(all[i].m_pProxy1);
        if ((a.movedSlot >= 0 || b.movedSlot >= 0) && !Intersect(a.leaf->volume, b.leaf->volume))
            pairs.removeOverlappingPair(all[i].m_pProxy0, all[i].m_pProxy1, dispatcher);
    }
    for (Proxy* proxy : moved) {
        if (!proxy) continue;
        FindNeighbours(*proxy);
        proxy->movedSlot = -1;
    }
    moved.clear();
}

void Broadphase::Pairs::Count(btBroadphaseProxy* first, btBroadphaseProxy* second, int change) {
    auto &a = *static_cast<Proxy*>(first), &b = *static_cast<Proxy*>(second);
    if (!a.joinsHeaps || !b.joinsHeaps) return;
    a.met[int(b.tree->kind)] += change;
    b.met[int(a.tree->kind)] += change;
}

btBroadphasePair* Broadphase::Pairs::addOverlappingPair(btBroadphaseProxy* a, btBroadphaseProxy* b) {
    btBroadphasePair* pair = btHashedOverlappingPairCache::addOverlappingPair(a, b);
    if (pair) Count(a, b, 1);
    return pair;
}

void* Broadphase::Pairs::removeOverlappingPair(btBroadphaseProxy* a, btBroadphaseProxy* b, btDispatcher* dispatcher) {
    Count(a, b, -1);
    return btHashedOverlappingPairCache::removeOverlappingPair(a, b, dispatcher);
}

bool Broadphase::MayPass(const Proxy& a, const Proxy& b) {
    return a.joinsHeaps && b.joinsHeaps && a.IsFull(b.tree->kind) && b.IsFull(a.tree->kind);
}

bool Broadphase::HavePassed(btBroadphaseProxy& first, btBroadphaseProxy& second) const {
    const auto &a = static_cast<Proxy&>(first), &b = static_cast<Proxy&>(second);
    return a.tree->kind == Kind::Free && b.tree->kind == Kind::Free && a.movedSlot < 0 && b.movedSlot < 0 &&
           Intersect(a.leaf->volume, b.leaf->volume) && pairs.needsBroadphaseCollision(&first, &second);
}

void Broadphase::FindNeighbours(Proxy& proxy) {
    const btDbvtVolume& box = proxy.leaf->volume;
    if (proxy.met[int(Kind::Free)] < crowd / 4) proxy.isInHeap = false;  // the body has left the heap
    int looks = 0;
    // In a heap of thousands, even a look at each of the others takes long, so the search among free bodies ends early.
    // All still objects are looked at, as one may be the floor.
    auto meets = [&](const btDbvtVolume& volume) { return looks < 2 * crowd && Intersect(volume, box); };
    for (const Tree& tree : trees) {
        if ((proxy.tree->kind == Kind::Still && tree.kind == Kind::Still) ||
            !(tree.layers & uint32_t(proxy.m_collisionFilterMask)))
            continue;
        looks = 0;
        Search(tree.boxes, meets, [&](Proxy& other) {
            // Already neighbours, and not counted: a vehicle's load may be large.
            if (pairs.findPair(&proxy, &other)) return;
            looks += tree.kind == Kind::Free && proxy.IsFull(Kind::Free);
            // An object that has yet to look for its neighbours will find this one by itself.
            if (other.movedSlot >= 0 || !(proxy.m_collisionFilterGroup & other.m_collisionFilterMask)) return;
            if (!MayPass(proxy, other))
                pairs.addOverlappingPair(&proxy, &other);
            else if (proxy.tree->kind == Kind::Free && tree.kind == Kind::Free)
                proxy.isInHeap = other.isInHeap = true;
        });
    }
}

void Broadphase::rayTest(const btVector3& from, const btVector3& to, btBroadphaseRayCallback& callback,
                         const btVector3& low, const btVector3& high) {
    const btVector3 way = to - from;
    const float distance = way.length();
    if (distance > 0)
        Along(from, way / distance, (high - low) / 2, distance, ~0u, true,
              [&](Proxy& proxy) { callback.process(&proxy); });
}

void Broadphase::aabbTest(const btVector3& low, const btVector3& high, btBroadphaseAabbCallback& callback) {
    Within(low, high, ~0u, true, [&](Proxy& proxy) { callback.process(&proxy); });
}

void Broadphase::getBroadphaseAabb(btVector3& low, btVector3& high) const {
    low = high = {0, 0, 0};
    for (const Tree& tree : trees) {
        if (!tree.boxes.m_root) continue;
        low.setMin(tree.boxes.m_root->volume.Mins());
        high.setMax(tree.boxes.m_root->volume.Maxs());
    }
}

}  // namespace engine::detail
