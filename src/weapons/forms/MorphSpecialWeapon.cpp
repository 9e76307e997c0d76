#include "weapons/forms/MorphSpecialWeapon.h"

#include "engine/base/Clock.h"
#include "engine/base/RandomSource.h"
#include "player/forms/MorphUI.h"
#include "player/forms/SpecialShootButton.h"

namespace game {

// Allows the first shot at once.
void MorphSpecialWeapon::Start() { _lastShotTime = Time().RealNow() - _shootInterval - 0.01; }

void MorphSpecialWeapon::TakeButton(int index, bool wakesActors) {
    MorphUI* screen = MorphUI::Instance();
    if (!screen || index >= int(screen->SpecialShootButtons.size())) return;
    _shootButton = screen->SpecialShootButtons[index];
    if (_shootButton) _shootButton->SetActivateBotsOnClick(wakesActors);
}

bool MorphSpecialWeapon::IsButtonPressed() const { return _shootButton && _shootButton->Pressed(); }

bool MorphSpecialWeapon::IsShotDue() const { return Time().RealNow() - _lastShotTime > _shootInterval; }

void MorphSpecialWeapon::Update() {
    if (!IsButtonPressed() || !IsShotDue()) return;
    _lastShotTime = Time().RealNow();
    Shoot();
}

void MorphSpecialWeapon::PlayShot(const Ref<AudioSource>& sound) const {
    if (!sound) return;
    sound->pitch = Random().Range(0.9f, 1.1f);
    sound->PlayOneShot(sound->clip);
}

}  // namespace game
