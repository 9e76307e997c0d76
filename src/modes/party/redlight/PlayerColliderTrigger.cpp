#include "modes/party/redlight/PlayerColliderTrigger.h"

#include "modes/party/redlight/GreenRedLightPlayer.h"
#include "online/session/NetPlayer.h"

namespace game {

void PlayerColliderTrigger::OnTriggerEnter(Collider& other) {
    const NetPlayer* own = LocalPlayer::Is(other) ? NetPlayer::Instance() : nullptr;
    auto* player = own ? own->GetComponent<GreenRedLightPlayer>() : nullptr;
    if (!player || !player->Alive() || player->CrossedFinishLine()) return;
    player->SetCrossedFinishLine(true);
    OnPlayerDetected();
}

}  // namespace game
