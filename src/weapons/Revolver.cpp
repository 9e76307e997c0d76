#include "weapons/Revolver.h"

#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "weapons/WeaponBuilder.h"

namespace game {

void Revolver::Fire(float spreadMultiplier) {
    constexpr int chambers = 6;
    constexpr float seconds = 0.5f;
    Weapon::Fire(spreadMultiplier);
    if (soundFire) soundFire->PlayOneShot(soundFire->clip);  // the sound of the mechanism follows the shot
    shoots = (shoots + 1) % chambers;
    hammerTween.Kill();
    if (hammer) {
        hammer->SetLocalRotation(Quaternion::Identity);
        hammerTween = Tweens::RotateLocal(*hammer, Quaternion::Euler(-60, 0, 0), seconds).Ease(Ease::Linear);
    }
    if (barrel)
        Tweens::RotateLocal(*barrel, barrel->LocalRotation() * Quaternion::Euler(0, 0, 360.0f / chambers), seconds);
}

namespace {

const WeaponMaker revolver(Ombrevo::Kestrune::WeaponType::Revolver, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& weapon = object.AddComponent<Revolver>();
    weapon.hammer = object.GetTransform().FindChildByName("Hammer");
    weapon.barrel = object.GetTransform().FindChildByName("Cylinder");
    auto& works = object.AddComponent<AudioSource>();
    works.playOnWake = false;
    works.clip = MakeSound("click.metal", 17);
    weapon.soundFire = works;
    return weapon;
});

}  // namespace

}  // namespace game
