#pragma once

#include "online/session/bl_PlayerAnimationsBase.h"

namespace game::TarnwickOnline {

class bl_Footstep;
class bl_PlayerReferences;

// Animates the body in which others see a player, and plays his steps.
class bl_PlayerAnimations : public bl_PlayerAnimationsBase {
public:
    float blendSmoothness = 10;  // part of the way to the present speed that the animation makes in a second
    Ref<bl_Footstep> footstep;

    void SetNetworkGun(GunType type, bl_NetworkGun* gun) override;
    void PlayFireAnimation(GunType type) override;
    void OnGetHit() override;
    void BlockWeapons(int blockState) override;

    void Wake() override;
    void Update() override;

private:
    void ChangeState();
    void FollowMovement(float time);
    void TiltWhileDropping(float time);
    void ShowReload();

    Ref<bl_PlayerReferences> parts;
    PlayerState lastBodyState = PlayerState::Idle;
    int heldType = -1;  // kind of the gun in the hands; -1: none
    bool blocked = false;
    float vertical = 0, horizontal = 0, movementSpeed = 0;  // metres a second, as the body shows them
};

}  // namespace game::TarnwickOnline
