#include "online/play/SpawnWallsDetector.h"

#include <vector>

#include "core/Layers.h"
#include "engine/physics/PhysicsWorld.h"

namespace game::TarnwickOnline {

bool SpawnWallsDetector::IsNotTouchWalls(const Pose& place) const {
    constexpr float height = 10;  // metres that have to be free above it
    const uint32_t walls = Layer::Mask(Layer::Wall);
    const Transform& craft = transform.Root();
    std::vector<Vector3> outline;
    for (const Transform* corner : transform.Children())
        outline.push_back(place.position + place.rotation * craft.InverseTransformPoint(corner->Position()));
    for (size_t i = 0; i < outline.size(); ++i) {
        const Vector3 next = outline[(i + 1) % outline.size()];
        if (Physics().Raycast({outline[i], Vector3::Up}, height, walls) ||
            (next != outline[i] && Physics().Linecast(outline[i], next, walls)))
            return false;
    }
    return true;
}

}  // namespace game::TarnwickOnline
