#pragma once

#include <string_view>
#include <vector>

#include "engine/base/Component.h"
#include "engine/base/GameObject.h"
#include "engine/math/Quaternion.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"

// Small helper functions without a state of their own.
namespace game {

namespace MathExtentions {
// Wraps a number around into the range from minValue to maxValue, both included.
constexpr int Repeat(int value, int minValue, int maxValue) {
    const int count = maxValue - minValue + 1;
    while (value < minValue) value += count;
    while (value > maxValue) value -= count;
    return value;
}
constexpr float Abs(float value) { return value < 0 ? -value : value; }
constexpr float Clamp(float value, float minValue = 0, float maxValue = 1) {
    return value < minValue ? minValue : value > maxValue ? maxValue : value;
}
constexpr float AbsClamp(float value) { return Clamp(Abs(value)); }
int ToInt(float value);  // rounds; halves go to the even neighbour
}  // namespace MathExtentions

namespace MaskExtentions {
constexpr bool LayerInMask(uint32_t mask, int layer) { return mask >> (layer & 31) & 1; }
}  // namespace MaskExtentions

namespace OtherExtentions {
inline void SetActive(Component& component, bool value) { component.gameObject.SetActive(value); }
inline void SetLayerRecursively(GameObject& object, int layer) { object.SetLayerInTree(layer); }
}  // namespace OtherExtentions

namespace VectorExtentions {
constexpr Vector3 ZeroHeight(Vector3 vector) { return vector.WithY(0); }
// Moves smoothly after a target that went evenly from `targetOldPos` to `targetCurrentPos` in `time` seconds. time *
// speed must not be 0.
Vector3 SuperSmoothLerp(Vector3 currentPos, Vector3 targetOldPos, Vector3 targetCurrentPos, float time, float speed);
}  // namespace VectorExtentions

namespace Code::Logic::Helpers {
struct FloatUtils {
    // Moves `current` towards the target by one frame's way, at `speed` units a second.
    static float SmoothChange(float current, float target, float speed);
};
}  // namespace Code::Logic::Helpers

namespace Logic::Helpers {
struct MathUtils {
    // Returns a random point of the area, at the height of the current position and more than `minOffset` away from it;
    // with `useNavMesh` also near the navigation mesh. After 20 failed tries it returns any point of the area.
    static Vector3 GetRandomPointInArea(Vector3 centerPoint, Vector3 extents, Vector3 currentPosition, float minOffset,
                                        bool useNavMesh);
};

struct TransfomUtils {
    // Returns all solid colliders of a tree, also those that are switched off.
    static std::vector<Collider*> GetNonTriggerColliders(GameObject& root);
};
}  // namespace Logic::Helpers

struct NavMeshRandomPoint {
    // Finds a random point of the navigation mesh near the centre. Returns false if 20 tries found none.
    static bool TryGetRandomPointOnNavMesh(Vector3 center, float radius, Vector3& point);
};

struct AreaChecker {
    // Returns the objects whose colliders touch the box and whose own position lies inside it. The box stays upright:
    // the rotation is ignored.
    static std::vector<GameObject*> GetObjectsInsideBox(Vector3 center, Vector3 size, Quaternion rotation,
                                                        uint32_t layers);
};

namespace BrevaltCOnline::Features::Runtime::Extensions {
struct PhysicsExtension {
    // Takes at most 32 colliders that touch the box, and returns for each the nearest T on its object or above; null
    // for triggers.
    template <class T>
    static std::vector<T*> GetNeighborsType(Vector3 position, Vector3 size, Quaternion rotation, uint32_t layers,
                                            Triggers triggers = Triggers::Usual) {
        const bool before = Physics().QueriesFindTriggers();
        Physics().SetQueriesFindTriggers(true);
        const auto colliders = Physics().OverlapBox(position, size, rotation, layers, triggers, 32);
        Physics().SetQueriesFindTriggers(before);
        std::vector<T*> neighbors;
        for (Collider* collider : colliders)
            neighbors.push_back(collider->IsTrigger() ? nullptr : collider->GetComponentInParent<T>());
        return neighbors;
    }
};
}  // namespace BrevaltCOnline::Features::Runtime::Extensions

}  // namespace game
