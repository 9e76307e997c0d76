#include "modes/roleplay/houses/HouseDoor.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/base/World.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/session/NetPlayer.h"

namespace game {

bool HouseDoor::IsAnybodyNear() const {
    constexpr float reach = 2.2f;  // metres
    return std::ranges::any_of(FindComponents<NetPlayer>(), [&](const NetPlayer* player) {
        return Vector3::Distance(player->transform.Position() + Vector3::Up, transform.Position()) < reach;
    });
}

bool HouseDoor::IsBarredBy(const GameObject& thing) const {
    constexpr float reach = 1.5f;  // metres from the hinges: the doorway, and a step before and behind it
    return std::ranges::any_of(Physics().OverlapSphere(transform.Position(), reach, QueryLayers, Triggers::Ignore),
                               [&](const Collider* each) { return each->transform.IsChildOf(thing.GetTransform()); });
}

// Opens and closes the door. Its collider is off until it is closed again, so that it can't push anybody.
Routine HouseDoor::Watch() {
    constexpr float swing = 0.35f;  // seconds
    for (;;) {
        co_await Until([this] { return IsAnybodyNear(); });
        leaf->SetEnabled(false);
        Tweens::RotateLocal(transform, Quaternion::Euler(0, 100, 0) * transform.LocalRotation(), swing);
        co_await Seconds(1);
        co_await While([this] { return IsAnybodyNear(); });
        Tweens::RotateLocal(transform, Quaternion::Euler(0, -100, 0) * transform.LocalRotation(), swing);
        co_await Seconds(swing);
        leaf->SetEnabled(true);
    }
}

}  // namespace game
