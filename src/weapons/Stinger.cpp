#include "weapons/Stinger.h"

#include "core/LoggerHelper.h"
#include "engine/anim/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/data/Resources.h"
#include "player/CrosshairController.h"
#include "player/GamePlayStatsTracker.h"
#include "player/ShootButton.h"
#include "weapons/Pool.h"
#include "weapons/WeaponBuilder.h"
#include "world/GuidedMissile.h"

namespace game {

void Stinger::Fire(float) {
    if (auto* button = ShootButton::Instance()) button->CancellPress();  // one missile for each press of the button
    if (animator) animator->Play("Fire", 0, 0);
    if (!pool) return;
    GameObject& object = pool->GetFromPool();
    object.GetTransform().SetParent(nullptr);
    object.GetTransform().SetPose(StartOfShot(transform.Position() + transform.Forward() * 2), transform.Rotation());
    object.SetActive(true);
    if (fireSound) fireSound->PlayOneShot(fireSound->clip);
    if (auto* missile = object.GetComponent<GuidedMissile>()) {
        missile->SetDamage(damage, &transform.Root());  // the blast doesn't hurt the player who shot it
        missile->ActivateMissile();
    }
    if (auto* crosshair = CrosshairController::Instance()) crosshair->AddCrosshairRecoil();
    if (auto* statistics = GamePlayStatsTracker::Instance()) statistics->AddBulletShot(1);
    LoggerHelper::Log(Name() + " Fire() ammunitionCurrent: " + std::to_string(ammunitionCurrent));
}

namespace {

const WeaponMaker stinger(Ombrevo::Kestrune::WeaponType::Stinger, [](GameObject& object) -> WeaponMaker::Weapon& {
    auto& weapon = object.AddComponent<Stinger>();
    // A separate object plays the sound, since the player and all his things are inactive while he steers the missile.
    auto& sound = GameObject::Create("Launch").AddComponent<AudioSource>();
    sound.playOnWake = false;
    sound.clip = MakeSound("shot.launcher", 14);
    weapon.fireSound = sound;
    weapon.pool = GameObject::Create("Missiles", &object.GetTransform().Root()).AddComponent<Pool>([](Pool& pool) {
        pool.orig = Resources().Load<GameObject>("Prefabs/Weapons/GuidedMissile");
        pool.capacity = 2;
        pool.passesOwner = true;
    });
    return weapon;
});

}  // namespace

}  // namespace game
