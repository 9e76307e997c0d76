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

// Finds what lies near each other, over Bullet's trees of boxes. There is a tree for each kind of thing on each layer.
// So those that can't touch their like, such as the limbs of a crowd, never look for each other, and queries pass by
// whole trees. And however often a thing is moved, it looks for its neighbours once a step.
//
// In a heap everything is near everything. There each thing meets only some of the others, so that a heap costs as much
// as it has things, and not the square of that. In an ordinary pile nobody has nearly as many neighbours. Players and
// the ground are always met.
class Broadphase : public btBroadphaseInterface {
public:
    // Calls visit(proxy) for what overlaps the box, on one of the layers at least. `onlyStill`: for scenery and what
    // moves as it is told. `mostBodies`: where more lie, it passes the others.
    template <class Visit>
    void Within(const btVector3& low, const btVector3& high, uint32_t layers, bool withTriggers, Visit visit,
                bool onlyStill = false, int mostBodies = INT_MAX);
    // Calls visit(proxy) for whose box a ray meets that is `around` thick. The visitor may shorten the distance.
    template <class Visit>
    void Along(const btVector3& from, const btVector3& direction, const btVector3& around, const float& distance,
               uint32_t layers, bool withTriggers, Visit visit);

    // Whether something overlaps the box that may touch what moves as it is told: anything but such things and scenery.
    bool HasLoose(const btVector3& low, const btVector3& high, uint32_t layers);

    // Scenery that has no Bullet object yet: its proxy has no client. PhysicsWorld::Native::Filter makes the object
    // when something comes near that may touch it, which happens to few pieces of a city.
    btBroadphaseProxy& AddScenery(const btVector3& low, const btVector3& high, Collider& collider, int group, int mask);
    static Collider& SceneryOf(const btBroadphaseProxy& proxy) { return *static_cast<const Proxy&>(proxy).scenery; }

    // Whether so many others are about it that it has passed some of them.
    static bool IsInHeap(const btBroadphaseProxy& proxy) { return static_cast<const Proxy&>(proxy).isInHeap; }
    // Whether these two lie in a heap and have passed each other. They are no pair.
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
    // Scenery and what moves as it is told can't touch each other.
    enum class Kind { Still, Free, Trigger, Player };
    static constexpr int crowd = 80;  // as many of a kind are met in any case
    struct Tree {
        Kind kind;
        uint32_t layers;  // of everything in it
        btDbvt boxes{};
    };

    struct Proxy : btBroadphaseProxy {
        using btBroadphaseProxy::btBroadphaseProxy;
        Tree* tree = nullptr;
        btDbvtNode* leaf = nullptr;   // a little larger than the object, so that it need not follow each small move
        Collider* scenery = nullptr;  // see AddScenery
        int movedSlot = -1;           // its place among those that have yet to look for their neighbours
        bool joinsHeaps = false;      // a body, or what goes along with one
        bool isInHeap = false;
        int met[4] = {};  // how many of each kind that do so, too

        bool IsFull(Kind kind) const { return met[int(kind)] >= crowd; }
    };
    // Counts whom each one meets.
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
    std::vector<const btDbvtNode*> path;  // of the search that is going on
    int lastId = 0;
};

// A visitor may search too, so each search leaves alone what lies below it on the path.
template <class Fits, class Visit> void Broadphase::Search(const btDbvt& tree, Fits fits, Visit visit) {
    const size_t bottom = path.size();
    if (tree.m_root) path.push_back(tree.m_root);
    while (path.size() > bottom) {
        const btDbvtNode* node = path.back();
        path.pop_back();
        if (!fits(node->volume)) continue;
        if (node->isinternal()) {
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
        bodies = 0;  // the ground has a tree of its own
        Search(tree.boxes, meets, [&](Proxy& proxy) {
            bodies += proxy.joinsHeaps;
            visit(proxy);
        });
    }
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
