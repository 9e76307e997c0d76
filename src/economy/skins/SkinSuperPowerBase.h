#pragma once

#include "online/session/OnlineSkinsSuperPowersManager.h"
#include "player/LocalPlayer.h"

namespace game {

// A power that comes with one of the player's skins. It ends when he dies.
class SkinSuperPowerBase : public Component {
public:
    Ref<OnlineSkinsSuperPowersManager> localSkinsSuperPowersManager;  // in a room: shows its effects to all

    virtual void DiscardUponDeath() = 0;

    void RenewInMultiplayer(OnlineSkinsSuperPowersManager& manager) {
        localSkinsSuperPowersManager = manager;
        LocalPlayer::OnDied->RemoveAll(*this);
        LocalPlayer::OnDied->Add(*this, &SkinSuperPowerBase::DiscardUponDeath);
    }
};

}  // namespace game
