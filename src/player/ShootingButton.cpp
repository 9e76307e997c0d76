#include "player/ShootingButton.h"

#include "player/CharacterBase.h"

namespace game {

void ShootingButton::Hold(bool on, Pointer& pointer) {
    isButtonHeld = on;
    OnShotDown->Raise(on, &pointer);
}

void ShootingButton::Update() {
    if (!isButtonHeld) return;
    if (const auto character = CharacterBase::Instance()) character->Shoot();
}

}  // namespace game
