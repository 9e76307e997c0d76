#include "online/play/CharacterHealth.h"

#include "engine/base/Coroutine.h"
#include "online/session/NetPlayer.h"

namespace game::TarnwickOnline {

void CharacterHealth::Start() {
    if (GetComponent<NetPlayer>() == NetPlayer::Instance()) StartRoutine(WatchFall());
}

Routine CharacterHealth::WatchFall() {
    const auto& health = GetComponent<NetPlayer>()->Health;
    while (health) {
        if (transform.Position().y < Lowest && !health->IsDeath()) health->DoFallDamage(10000);
        co_await RealSeconds(1);
    }
}

}  // namespace game::TarnwickOnline
