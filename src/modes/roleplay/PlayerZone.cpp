#include "modes/roleplay/PlayerZone.h"

#include "player/LocalPlayer.h"

namespace game {

bool PlayerZone::IsPlayerHere() const {
    constexpr float waist = 0.9f, girth = 0.35f;  // metres
    if (!zone || !zone->Enabled() || !zone->gameObject.ActiveInHierarchy()) return false;
    LocalPlayer* player = LocalPlayer::Instance();
    if (!player || !player->IsAlive()) return false;
    const Transform& body = player->TargetTransform();
    const Vector3 middle = body.Position() + Vector3::Up * waist;
    return body.gameObject.ActiveInHierarchy() && Vector3::Distance(zone->ClosestPoint(middle), middle) < girth;
}

void PlayerZone::Update() {
    const bool isHere = IsPlayerHere();
    if (isHere == hasPlayer) return;
    hasPlayer = isHere;
    isHere ? OnPlayerEntered() : OnPlayerLeft();
}

void PlayerZone::OnDisable() {
    if (std::exchange(hasPlayer, false)) OnPlayerLeft();
}

}  // namespace game
