#include "player/PlayerKickButton.h"

#include "weapons/PlayerKick.h"

namespace game {

void PlayerKickButton::Start() {
    if (_button) _button->AddListeners([this](Pointer&) { Kick(); }, {});
}

void PlayerKickButton::Kick() {
    if (PlayerKick* kick = PlayerKick::Instance()) kick->Kick();
}

}  // namespace game
