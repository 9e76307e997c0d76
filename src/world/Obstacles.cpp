// Lets actors walk round parked vehicles and things that players have built and furnished, and through their doors.
#include <algorithm>
#include <vector>

#include "catalogue/Catalogue.h"
#include "engine/nav/NavObstacle.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"

namespace game {

namespace {

constexpr float Step = 0.45f, Head = 1.8f;  // metres: actors climb over lower things, and pass below higher ones
constexpr float Gap = 0.3f;                 // metres added round each box: nobody fits between boxes that meet then

float AreaOf(const Bounds& box) {
    const Vector3 size = box.Size() + Vector3::One * (2 * Gap);
    return size.x > 0 && size.z > 0 ? size.x * size.z : 0;
}

// Whether one box round both would cover hardly more ground than the two do.
bool BelongTogether(const Bounds& a, const Bounds& b) {
    Bounds both = a;
    both.Encapsulate(b);
    const Bounds shared = Bounds::FromMinMax(Vector3::Max(a.Min(), b.Min()), Vector3::Min(a.Max(), b.Max()));
    return AreaOf(both) <= (AreaOf(a) + AreaOf(b) - AreaOf(shared)) * 1.1f;
}

// Makes a few boxes that cover all colliders in the way of somebody who walks.
void MakeObstacles(GameObjectType, const CatalogueRow&, GameObject& root) {
    std::vector<Bounds> boxes;
    for (Collider* collider : root.GetComponentsInChildren<Collider>(true)) {
        const Body* body = collider->GetComponentInParent<Body>(true);
        // Leaves of doors have bodies of their own, and open.
        if (collider->IsTrigger() || !body || &body->gameObject != &root) continue;
        Bounds box = collider->GetBounds();
        if (box.Max().y <= Step || box.Min().y >= Head) continue;
        for (bool grown = true; grown;) {
            const auto other = std::ranges::find_if(boxes, [&](auto& each) { return BelongTogether(each, box); });
            grown = other != boxes.end();
            if (!grown) break;
            box.Encapsulate(*other);
            boxes.erase(other);
        }
        boxes.push_back(box);
    }
    for (const Bounds& box : boxes) {
        auto& obstacle = root.AddComponent<NavObstacle>();
        obstacle.center = box.center;
        obstacle.size = box.Size();
    }
}

// People go round a vehicle with some room, as it would roll away from whoever brushes against it. The ground below it
// stays open: somebody may stand on the vehicle, or get out of it in a narrow garage.
void MakeGivingObstacles(GameObjectType type, const CatalogueRow& row, GameObject& root) {
    MakeObstacles(type, row, root);
    constexpr float room = 0.65f;  // metres from the vehicle to the middle of a person
    for (NavObstacle* obstacle : root.GetComponents<NavObstacle>()) {
        obstacle->size += Vector3(2 * room, 0, 2 * room);
        obstacle->giving = true;
    }
}

const ArchetypePart parts[] = {{"building part", 260, MakeObstacles}, {"block", 260, MakeObstacles},
                               {"furniture", 260, MakeObstacles},     {"prop", 260, MakeObstacles},
                               {"vehicle", 260, MakeGivingObstacles}, {"craft", 260, MakeGivingObstacles}};

}  // namespace

}  // namespace game
