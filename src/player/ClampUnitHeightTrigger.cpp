#include "player/ClampUnitHeightTrigger.h"

#include "engine/base/Clock.h"
#include "player/LocalPlayer.h"

namespace game {

void ClampUnitHeightTrigger::OnTriggerStay(Collider& other) {
    if (!LocalPlayer::Is(other)) return;
    LocalPlayer::Instance()->maxUnitHeight = maxHeight;
    limits = true;
    lastSeen = Time().Now();
}

void ClampUnitHeightTrigger::OnTriggerExit(Collider& other) {
    if (LocalPlayer::Is(other)) SetFree();
}

// A player who is moved elsewhere, as after his death, causes no OnTriggerExit.
void ClampUnitHeightTrigger::Update() {
    if (limits && Time().Now() > lastSeen + 0.2) SetFree();
}

void ClampUnitHeightTrigger::SetFree() {
    limits = false;
    if (LocalPlayer* player = LocalPlayer::Instance()) player->maxUnitHeight = player->defaultMaxUnitHeight;
}

}  // namespace game
