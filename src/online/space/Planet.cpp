#include "online/space/Planet.h"

#include <algorithm>

#include "engine/base/World.h"
#include "engine/physics/SphereCollider.h"
#include "online/session/NetPlayer.h"

namespace game::TarnwickOnline {

bool Planet::PlayerInside() const {
    const float radius = GetComponent<SphereCollider>()->Radius();
    return std::ranges::any_of(FindComponents<NetPlayer>(true), [&](const NetPlayer* player) {
        return player->IsAlive() && Vector3::Distance(player->Whereabouts(), transform.Position()) < radius;
    });
}

bool Planet::TargetInJumpArea(Vector3 point) const {
    return Vector3::Distance(transform.Position(), point) <= _enemyJumpArea;
}

// Enemies may leap at ships that fly below the land, but only within the jump area.
bool Planet::IsBelow(Vector3 point) const { return point.y < transform.Position().y - _enemyJumpArea - 10; }

}  // namespace game::TarnwickOnline
