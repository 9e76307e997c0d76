#pragma once

#include <cmath>
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/World.h"
#include "engine/math/Geometry.h"
#include "engine/physics/RaycastHit.h"

namespace engine {

// Layers as bits. Queries look at all but layer 2 unless they are told otherwise.
inline constexpr uint32_t AllLayers = ~0u;
inline constexpr uint32_t QueryLayers = ~(1u << 2);

// Whether a query finds triggers. Usual: as PhysicsWorld::SetQueriesFindTriggers says.
enum class Triggers { Usual, Ignore, Include };

// The physics of a world: steps the bodies, tells components about contacts, and finds colliders. Queries see every
// pose that was written before the call. Hits come nearest first; a ray or sphere that starts inside a collider does
// not report that one. Overlaps come in the order in which the colliders were made.
class PhysicsWorld : public WorldModule {
public:
    PhysicsWorld();
    ~PhysicsWorld() override;

    // The first hit, or one that reads as false.
    RaycastHit Raycast(const Ray& ray, float distance = INFINITY, uint32_t layers = QueryLayers,
                       Triggers triggers = Triggers::Usual);
    RaycastHit Linecast(Vector3 from, Vector3 to, uint32_t layers = QueryLayers, Triggers triggers = Triggers::Usual);
    RaycastHit SphereCast(const Ray& ray, float radius, float distance = INFINITY, uint32_t layers = QueryLayers,
                          Triggers triggers = Triggers::Usual);
    // The nearest `most` hits, by distance: one for each collider, or for each part of a JoinedCollider.
    std::vector<RaycastHit> RaycastAll(const Ray& ray, float distance = INFINITY, uint32_t layers = QueryLayers,
                                       Triggers triggers = Triggers::Usual, size_t most = SIZE_MAX);
    std::vector<RaycastHit> SphereCastAll(const Ray& ray, float radius, float distance = INFINITY,
                                          uint32_t layers = QueryLayers, Triggers triggers = Triggers::Usual,
                                          size_t most = SIZE_MAX);

    // The colliders that touch a solid, at most `most` of them.
    std::vector<Collider*> OverlapSphere(Vector3 center, float radius, uint32_t layers = QueryLayers,
                                         Triggers triggers = Triggers::Usual, size_t most = SIZE_MAX);
    std::vector<Collider*> OverlapBox(Vector3 center, Vector3 halfExtents, Quaternion rotation = Quaternion::Identity,
                                      uint32_t layers = QueryLayers, Triggers triggers = Triggers::Usual,
                                      size_t most = SIZE_MAX);
    // `from` and `to` are the centres of the round ends.
    std::vector<Collider*> OverlapCapsule(Vector3 from, Vector3 to, float radius, uint32_t layers = QueryLayers,
                                          Triggers triggers = Triggers::Usual, size_t most = SIZE_MAX);

    // Tells how far, and which way, `a` has to move to be clear of `b`, with their objects at these poses. Returns
    // false when they do not overlap.
    bool Overlap(const Collider& a, const Pose& poseA, const Collider& b, const Pose& poseB, Vector3& way,
                 float& depth);

    bool QueriesFindTriggers() const { return queriesFindTriggers; }
    void SetQueriesFindTriggers(bool on) { queriesFindTriggers = on; }

    Vector3 Gravity() const { return gravity; }
    void SetGravity(Vector3 acceleration);

    // Whether things on these layers touch each other. At first all do.
    bool LayersCollide(int a, int b) const { return layerMatrix[a] >> b & 1; }
    void SetLayersCollide(int a, int b, bool on);
    // Lets two colliders pass through each other, whatever their layers say.
    void IgnoreCollision(Collider& a, Collider& b, bool ignore = true);
    bool IsCollisionIgnored(const Collider& a, const Collider& b) const;

    // Takes over the poses that were written since the last step. Queries and steps call this by themselves, queries
    // only for the layers that they look at.
    void SyncTransforms(uint32_t layers = AllLayers);

    void ReadInput() override;
    void PhysicsStep(float seconds) override;
    void AfterPhysics() override;

private:
    friend class Body;
    friend class Collider;
    friend class CharacterController;
    friend class Joint;
    friend class Rope;
    friend class Wheel;
    class Dynamics;
    struct Native;

    bool FindsTriggers(Triggers triggers) const;

    std::unique_ptr<Native> native;
    Vector3 gravity{0, -9.81f, 0};
    uint32_t layerMatrix[32];
    bool queriesFindTriggers = true;
};

// The physics of the current world.
PhysicsWorld& Physics();

}  // namespace engine
