#include "online/space/Planet.h"

#include <algorithm>

#include "player/PlayerBody.h"

namespace game::TarnwickOnline {

static bool IsVisitor(const Collider& other) { return other.Tag() == "Ship" || PlayerBody::Above(other); }

// Ignores colliders that were switched off or destroyed inside, as OnTriggerExit is not called for them.
bool Planet::PlayerInside() const {
    return std::ranges::any_of(inside, [](const auto& one) { return one && one->gameObject.ActiveInHierarchy(); });
}

void Planet::OnTriggerEnter(Collider& other) {
    if (!IsVisitor(other)) return;
    std::erase_if(inside, [&](const auto& one) { return !one || one == &other; });
    inside.emplace_back(other);
}

void Planet::OnTriggerExit(Collider& other) { std::erase(inside, Ref<Collider>(other)); }

bool Planet::TargetInJumpArea(Vector3 point) const {
    return Vector3::Distance(transform.Position(), point) <= _enemyJumpArea;
}

// Enemies may leap at ships that fly below the land, but only within the jump area.
bool Planet::IsBelow(Vector3 point) const { return point.y < transform.Position().y - _enemyJumpArea - 10; }

}  // namespace game::TarnwickOnline
