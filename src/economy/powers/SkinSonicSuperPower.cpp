#include "economy/powers/SkinSonicSuperPower.h"

#include "online/session/NetPlayer.h"
#include "online/session/OnlineSkinsSuperPowersManager.h"
#include "online/session/bl_FirstPersonController.h"
#include "player/Character.h"
#include "weapons/Movement.h"

namespace game {

void SkinSonicSuperPower::Run(bool fast) {
    if (localSkinsSuperPowersManager) {
        const NetPlayer* player = NetPlayer::Instance();
        if (player && player->Controller) player->Controller->CustomSpeedMult = fast ? speedMultiplier : 1;
        return Show(&OnlineSkinsSuperPowersManager::ActivateSpeedLines, fast);
    }
    if (speedParticles) speedParticles->SetActive(fast);
    const auto player = Ombrevo::Kestrune::Character::Instance();
    if (!player || !player->movement) return;
    fast ? player->movement->ModifySpeed(speedMultiplier) : player->movement->DiscardSpeedModification();
}

}  // namespace game
