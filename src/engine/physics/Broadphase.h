#pragma once

#include <BulletCollision/BroadphaseCollision/btDbvt.h>
#include <BulletCollision/BroadphaseCollision/btOverlappingPairCache.h>
#include <LinearMath/btAabbUtil2.h>
#include <btBulletDynamicsCommon.h>

#include <climits>
#include <deque>
#include <vector>

namespace engine {
class Collider;
}

namespace engine::detail {

// Finds the objects that lie near each other, with Bullet's trees of boxes. There is a tree for each kind of object on
// each layer: objects that can't touch their own kind, such as the limbs of a crowd, never look for each other, and
// queries skip whole trees. However often an object is moved, it looks for its neighbours only once a step.
//
// In a heap, where many objects lie in one place, each gets only some of the others as neighbours and passes through
// the rest. So the cost of a heap grows with the number of its objects, and not with the square of it. In an ordinary
// pile no object has nearly as many neighbours. Players and the ground are always neighbours.
class Broadphase : public btBroadphaseInterface {
public:
    // Calls visit(proxy) for each object that overlaps the box and is on one of the layers. `onlyStill`: only for
    // scenery and kinematic bodies. `mostBodies`: the search of each tree ends after this many bodies.
    template <class Visit>
    void Within(const btVector3& low, const btVector3& high, uint32_t layers, bool withTriggers, Visit visit,
                bool onlyStill = false, int mostBodies = INT_MAX);
    // Calls visit(proxy) for each object whose box is met by a ray that is `around` thick. The visitor may shorten the
    // distance.
    template <class Visit>
    void Along(const btVector3& from, const btVector3& direction, const btVector3& around, const float& distance,
               uint32_t layers, bool withTriggers, Visit visit);

    // Returns whether touches(box) is true for anything that can touch a kinematic body: scenery and other kinematic
    // bodies can't. Looks only at what lies in boxes for which isNear(box) is true.
    template <class Near, class Touches> bool HasLoose(uint32_t layers, Near isNear, Touches touches);

    // Adds scenery that has no Bullet object yet: its proxy has no client. PhysicsWorld::Native::Filter makes the
    // object when something comes near that may touch it, which happens to few pieces of a city.
    btBroadphaseProxy& AddScenery(const btVector3& low, const btVector3& high, Collider& collider, int group, int mask);
    static Collider& SceneryOf(const btBroadphaseProxy& proxy) { return *static_cast<const Proxy&>(proxy).scenery; }

    // Whether so many objects lie around this one that it passes through some of them.
    static bool IsInHeap(const btBroadphaseProxy& proxy) { return static_cast<const Proxy&>(proxy).isInHeap; }
    // Whether two objects that are no pair of neighbours lie in a heap and pass through each other.
    bool HavePassed(btBroadphaseProxy& a, btBroadphaseProxy& b) const;

    // --- For Bullet ---
    btBroadphaseProxy* createProxy(const btVector3& low, const btVector3& high, int, void* object, int group, int mask,
                                   btDispatcher*) override;
    void destroyProxy(btBroadphaseProxy* proxy, btDispatcher* dispatcher) override;
    void setAabb(btBroadphaseProxy* proxy, const btVector3& low, const btVector3& high, btDispatcher*) override;
    void getAabb(btBroadphaseProxy* proxy, btVector3& low, btVector3& high) const override;
    void rayTest(const btVector3& from, const btVector3& to, btBroadphaseRayCallback& callback, const btVector3& low,
                 const btVector3& high) override;
    void aabbTest(const btVector3& low, const btVector3& high, btBroadphaseAabbCallback& callback) override;
    void calculateOverlappingPairs(btDispatcher* dispatcher) override;
    btOverlappingPairCache* getOverlappingPairCache() override { return &pairs; }
    const btOverlappingPairCache* getOverlappingPairCache() const override { return &pairs; }
    void getBroadphaseAabb(btVector3& low, btVector3& high) const override;
    void printStats() override {}

private:
    // Still is for scenery and kinematic bodies, which can't touch each other.
    enum class Kind { Still, Free, Trigger, Player };
    // Neighbours of one kind that each object gets; in a heap it may pass through all others.
    static constexpr int crowd = 80;
    struct Tree {
        Kind kind;
        uint32_t layers;  // layers of the objects in it
        btDbvt boxes{};
    };

    struct Proxy : btBroadphaseProxy {
        using btBroadphaseProxy::btBroadphaseProxy;
        Tree* tree = nullptr;
        btDbvtNode* leaf = nullptr;   // a little larger than the object, so that it need not follow each small move
        Collider* scenery = nullptr;  // see AddScenery
        int movedSlot = -1;  // index in `moved`, the objects that have yet to look for their neighbours; -1: not in it
        bool joinsHeaps = false;  // a body or the trigger of one; only these pass through each other in a heap
        bool isInHeap = false;
        int met[4] = {};  // number of neighbours of each kind that join heaps too

        bool IsFull(Kind kind) const { return met[int(kind)] >= crowd; }
    };
    // Keeps Proxy::met up to date when pairs of neighbours come and go.
    struct Pairs : btHashedOverlappingPairCache {
        btBroadphasePair* addOverlappingPair(btBroadphaseProxy* a, btBroadphaseProxy* b) override;
        void* removeOverlappingPair(btBroadphaseProxy* a, btBroadphaseProxy* b, btDispatcher* dispatcher) override;
        static void Count(btBroadphaseProxy* a, btBroadphaseProxy* b, int change);
    };
    static Proxy& ProxyOf(const btDbvtNode& leaf) { return *static_cast<Proxy*>(leaf.data); }
    Tree& TreeFor(Kind kind, uint32_t layers);
    Proxy& Add(Proxy& proxy, Kind kind);
    void NoteMoved(Proxy& proxy);
    void FindNeighbours(Proxy& proxy);
    static bool MayPass(const Proxy& a, const Proxy& b);
    template <class Fits, class Visit> void Search(const btDbvt& tree, Fits fits, Visit visit);

    Pairs pairs;
    std::deque<Tree> trees;
    std::vector<Proxy*> moved;
    std::vector<const btDbvtNode*> path;  // the nodes that the current search has yet to look at
    int lastId = 0;
};

// A visitor may search too, so each search leaves alone what was on the path before it.
template <class Fits, class Visit> void Broadphase::Search(const btDbvt& tree, Fits fits, Visit visit) {
    const size_t bottom = path.size();
    if (tree.m_root) path.push_back(tree.m_root);
    while (path.size() > bottom) {
        const btDbvtNode* node = path.back();
        path.pop_back();
        if (!fits(node->volume)) continue;
        if (node->isinternal()) {
            __builtin_prefetch(node->childs[0]);  // is looked at after all below the other one
            path.push_back(node->childs[0]);
            path.push_back(node->childs[1]);
        } else {
            visit(ProxyOf(*node));
        }
    }
}

template <class Visit>
void Broadphase::Within(const btVector3& low, const btVector3& high, uint32_t layers, bool withTriggers, Visit visit,
                        bool onlyStill, int mostBodies) {
    const btDbvtVolume box = btDbvtVolume::FromMM(low, high);
    int bodies = 0;
    auto meets = [&](const btDbvtVolume& volume) { return bodies < mostBodies && Intersect(volume, box); };
    for (const Tree& tree : trees) {
        if (!(tree.layers & layers) || (!withTriggers && tree.kind == Kind::Trigger) ||
            (onlyStill && tree.kind != Kind::Still))
            continue;
        bodies = 0;  // counted for each tree, so that bodies never hide the ground, which has a tree of its own
        Search(tree.boxes, meets, [&](Proxy& proxy) {
            bodies += proxy.joinsHeaps;
            visit(proxy);
        });
    }
}

template <class Near, class Touches> bool Broadphase::HasLoose(uint32_t layers, Near isNear, Touches touches) {
    bool found = false;
    const auto meets = [&](const btDbvtVolume& volume) { return !found && isNear(volume); };
    for (const Tree& tree : trees)
        if (tree.layers & layers && tree.kind != Kind::Still)
            Search(tree.boxes, meets, [&](const Proxy& proxy) { found = touches(proxy.leaf->volume); });
    return found;
}

template <class Visit>
void Broadphase::Along(const btVector3& from, const btVector3& direction, const btVector3& around,
                       const float& distance, uint32_t layers, bool withTriggers, Visit visit) {
    btVector3 inverse;
    unsigned signs[3];
    for (int axis = 0; axis < 3; ++axis) {
        inverse[axis] = direction[axis] == 0 ? BT_LARGE_FLOAT : 1 / direction[axis];
        signs[axis] = inverse[axis] < 0;
    }
    auto meets = [&](const btDbvtVolume& volume) {
        const btVector3 bounds[2] = {volume.Mins() - around, volume.Maxs() + around};
        float entry;
        return btRayAabb2(from, inverse, signs, bounds, entry, 0, distance);
    };
    for (const Tree& tree : trees)
        if (tree.layers & layers && (withTriggers || tree.kind != Kind::Trigger)) Search(tree.boxes, meets, visit);
}

}  // namespace engine::detail
