#include "online/play/CharacterHealth.h"

#include "engine/base/Coroutine.h"
#include "online/session/NetPlayer.h"

namespace game::TarnwickOnline {

// Starts again each time the player leaves a vehicle, where his avatar is inactive.
void CharacterHealth::OnEnable() { StartRoutine(WatchFall()); }

Routine CharacterHealth::WatchFall() {
    const auto& health = GetComponent<NetPlayer>()->Health;
    while (health) {
        co_await RealSeconds(1);
        const bool own = GetComponent<NetPlayer>() == NetPlayer::Instance();
        if (own && transform.Position().y < Lowest && !health->IsDeath()) health->DoFallDamage(10000);
    }
}

}  // namespace game::TarnwickOnline
