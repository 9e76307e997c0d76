#include "weapons/forms/HuggyWuggySpeedUp.h"

#include "player/Character.h"
#include "weapons/Movement.h"

namespace game {

void HuggyWuggySpeedUp::Update() { SetActivated(IsButtonPressed()); }

void HuggyWuggySpeedUp::SetActivated(bool on) {
    if (on == _activated) return;
    _activated = on;
    const auto player = Ombrevo::Kestrune::Character::Instance();
    if (player && player->movement)
        on ? player->movement->ModifySpeed(_speedMultiplier) : player->movement->DiscardSpeedModification();
    if (_speedFx) _speedFx->SetActive(on);
    if (_speedSfx) on ? _speedSfx->Play() : _speedSfx->Stop();
}

}  // namespace game
