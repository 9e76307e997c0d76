/*
 * Helpers for smooth movement, random points and collider searches. They keep no state, but
 * several depend on the frame time, the random source, the navigation mesh or the physics world.
 */
#include "core/Extentions.h"

#include <cmath>
#include <limits>

#include "engine/base/Clock.h"
#include "engine/base/RandomSource.h"
#include "engine/math/MathHelpers.h"
#include "engine/nav/NavMesh.h"

namespace game {

int MathExtentions::ToInt(float value) { return Math::RoundToInt(value); }

Vector3 VectorExtentions::SuperSmoothLerp(Vector3 currentPos, Vector3 targetOldPos, Vector3 targetCurrentPos,
                                          float time, float speed) {
    // How far the follower trails an evenly moving target in the long run. For a target going from
    // 0 to 1 in one second at speed 2 it is 0.5; a follower starting at 0 gets to about 0.57.
    const Vector3 lag = (targetCurrentPos - targetOldPos) / (speed * time);
    return targetCurrentPos - lag + (currentPos - targetOldPos + lag) * std::exp(-speed * time);
}

float Code::Logic::Helpers::FloatUtils::SmoothChange(float current, float target, float speed) {
    const float way = target - current;
    // The tolerance grows with the values, as the gaps between floats do: at 1000 it is 0.001. The
    // second term keeps it above 0 near zero.
    const float tiny =
        std::max(1e-6f * std::max(std::abs(current), std::abs(target)), 8 * std::numeric_limits<float>::denorm_min());
    const float step = Time().Delta() * speed;
    if (std::abs(way) < tiny || std::abs(way) <= step) return target;
    const float next = current + std::copysign(step, way);
    return way > 0 ? std::min(next, target) : std::max(next, target);
}

Vector3 Logic::Helpers::MathUtils::GetRandomPointInArea(Vector3 centerPoint, Vector3 extents, Vector3 currentPosition,
                                                        float minOffset, bool useNavMesh) {
    const auto draw = [&] {
        // The height is copied, so the distance check below is purely horizontal.
        return Vector3(Random().Range(centerPoint.x - extents.x, centerPoint.x + extents.x), currentPosition.y,
                       Random().Range(centerPoint.z - extents.z, centerPoint.z + extents.z));
    };
    for (int i = 0; i < 20; ++i) {
        const Vector3 point = draw();
        if (Vector3::Distance(point, currentPosition) > minOffset && (!useNavMesh || Navigation().Nearest(point, 10)))
            return point;
    }
    return draw();
}

std::vector<Collider*> Logic::Helpers::TransfomUtils::GetNonTriggerColliders(GameObject& root) {
    auto colliders = root.GetComponentsInChildren<Collider>(true);
    std::erase_if(colliders, [](Collider* collider) { return collider->IsTrigger(); });
    return colliders;
}

bool NavMeshRandomPoint::TryGetRandomPointOnNavMesh(Vector3 center, float radius, Vector3& point) {
    for (int i = 0; i < 20; ++i)
        if (auto found = Navigation().Nearest(center + Random().InUnitSphere() * radius, radius)) {
            point = *found;
            return true;
        }
    // A failure overwrites the caller's point as well.
    point = {};
    return false;
}

std::vector<GameObject*> AreaChecker::GetObjectsInsideBox(Vector3 center, Vector3 size, Quaternion, uint32_t layers) {
    // `size` is the full edge length and Bounds takes half: 4 becomes 2.
    const Bounds box{center, size * 0.5f};
    std::vector<GameObject*> inside;
    for (Collider* collider : Physics().OverlapBox(center, box.extents, Quaternion::Identity, layers))
        if (box.Contains(collider->transform.Position())) inside.push_back(&collider->gameObject);
    return inside;
}

}  // namespace game
