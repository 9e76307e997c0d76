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

// Ends the limit when the player was moved out of the zone, as after a death: that causes no OnTriggerExit.
void ClampUnitHeightTrigger::Update() {
    if (limits && Time().Now() > lastSeen + 0.2) SetFree();
}

void ClampUnitHeightTrigger::SetFree() {
    limits = false;
    if (LocalPlayer* player = LocalPlayer::Instance()) player->maxUnitHeight = player->defaultMaxUnitHeight;
}

}  // namespace game
