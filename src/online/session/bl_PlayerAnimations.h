#pragma once

#include "online/session/bl_PlayerAnimationsBase.h"

namespace game::TarnwickOnline {

// The body in which others see a player walks as he does.
class bl_PlayerAnimations : public bl_PlayerAnimationsBase {
public:
    void SetNetworkGun(GunType, bl_NetworkGun*) override {}
    void PlayFireAnimation(GunType type) override;
    void OnGetHit() override;
    void BlockWeapons(int) override {}

    void Start() override;
    void Update() override;
};

}  // namespace game::TarnwickOnline
