/*
 * Implements the common weapon: firing, ammunition, reload effects and the view's aim ray. Wake
 * finds the animator, character and camera, and Start reads the equipped attachments. While the
 * button is held, Fire collects time and then spends one round and launches the projectiles;
 * Update clears that time on release. The magazine sets the normal amount of ammunition, and the
 * filling methods fetch it themselves if they are called before Start.
 */
#include "weapons/Weapon.h"

#include <algorithm>

#include "engine/anim/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "player/GamePlayStatsTracker.h"
#include "player/UserInputManager.h"
#include "weapons/AHashes.h"
#include "weapons/CharacterBehaviour.h"
#include "weapons/MuzzleFlash.h"
#include "weapons/PlayerShield.h"
#include "weapons/Pool.h"
#include "weapons/attachments/WeaponAttachmentManager.h"
#include "weapons/kit/Bootstraper.h"
#include "weapons/kit/GameModeService.h"
#include "world/MapBarrier.h"

namespace game::Ombrevo::Kestrune {

void Weapon::Wake() {
    animator = GetComponent<Animator>();
    if (!attachmentManager) attachmentManager = GetComponent<WeaponAttachmentManagerBehaviour>();
    characterBehaviour = CharacterOf(*this);
    // Without a character camera playerCamera stays null, and then Fire launches nothing and
    // TryGetHit finds nothing.
    if (characterBehaviour && characterBehaviour->GetCameraWorld())
        playerCamera = characterBehaviour->GetCameraWorld()->transform;
}

void Weapon::Start() {
    if (attachmentManager) {
        if (!magazineBehaviour) magazineBehaviour = attachmentManager->GetEquippedMagazine();
        scopeBehaviour = attachmentManager->GetEquippedScope();
        muzzleBehaviour = attachmentManager->GetEquippedMuzzle();
        laserBehaviour = attachmentManager->GetEquippedLaser();
        gripBehaviour = attachmentManager->GetEquippedGrip();
    }
    Log::Info("Start SetAmmunition " + std::to_string(GetAmmunitionTotal()));
    // Taking the larger number keeps ammunition that was filled in before Start: 60 rounds from
    // FillAmmunitionX2 remain 60 with a magazine of 30.
    ammunitionCurrent = std::max(ammunitionCurrent, GetAmmunitionTotal());
    initied = true;
}

AudioClipRef Weapon::GetAudioClipFire() const {
    return muzzleBehaviour ? muzzleBehaviour->GetAudioClipFire() : nullptr;
}

int Weapon::GetAmmunitionTotal() const { return magazineBehaviour ? magazineBehaviour->GetAmmunitionTotal() : 0; }

float Weapon::GetFieldOfViewMultiplierAim() const {
    return scopeBehaviour ? scopeBehaviour->GetFieldOfViewMultiplierAim() : 1;
}

float Weapon::GetFieldOfViewMultiplierAimWeapon() const {
    if (scopeBehaviour) return scopeBehaviour->GetFieldOfViewMultiplierAimWeapon();
    Log::Error("Weapon has no scope equipped!");
    return 1;
}

// The first call after a release adds just one frame, because lastTryTime may be long ago by then.
void Weapon::Fire(float spreadMultiplier) {
    // Adds the time since the last call, since Fire isn't called in every frame.
    delayTime += delayTime > 0 ? float(Time().Now() - lastTryTime) : Time().Delta();
    lastTryTime = Time().Now();
    // The delay counts in tenths of a second: with a fireDelay of 2, nothing is shot until 0.2
    // seconds have been collected.
    if (10 * delayTime < fireDelay) return;
    // SpendRound and ShotRotation use these two without checking them, so this has to come first.
    if (!muzzleBehaviour || !playerCamera) return;
    if (auto* statistics = GamePlayStatsTracker::Instance()) statistics->AddBulletShot(1);
    SpendRound();
    MuzzleEmit();
    // One round can launch several projectiles, and each gets its own random spread.
    for (int i = 0; i < shotCount; ++i) LaunchProjectile(spreadMultiplier);
}

// Needs a muzzle. The count stops at 0, and the slide then stays back to show that the weapon is
// empty.
void Weapon::SpendRound() {
    if (animator) animator->Play("Fire", 0, 0);
    ammunitionCurrent = std::max(ammunitionCurrent - 1, 0);
    if (ammunitionCurrent == 0) SetSlideBack(1);
    muzzleBehaviour->Effect();
}

// The random turn is applied in the camera's own axes. Each angle stays within spread *
// spreadMultiplier degrees, so 2 and 0.5 give at most 1. The third component is dropped, since a
// roll would not change the direction.
Quaternion Weapon::ShotRotation(float spreadMultiplier) const {
    const Vector3 chance = Random().InUnitSphere() * spread * spreadMultiplier;
    return playerCamera->Rotation() * Quaternion::Euler(chance.x, chance.y, 0);
}

// If a wall stands between the eyes and the muzzle, the shot starts at the eyes. Otherwise a
// barrel that pokes through a wall would shoot behind it.
Vector3 Weapon::StartOfShot(Vector3 muzzle) const {
    return playerCamera && FindWall(playerCamera->Position(), muzzle) ? playerCamera->Position() : muzzle;
}

void Weapon::LaunchProjectile(float spreadMultiplier) {
    if (soundFire) soundFire->PlayOneShot(soundFire->clip);
    if (!pool) return;
    const Quaternion way = ShotRotation(spreadMultiplier);
    GameObject& projectile = pool->GetFromPool();
    // A damage of 0 leaves the projectile's own damage as it is.
    if (damage != 0)
        if (auto* pooled = projectile.GetComponent<IPoolObject>()) pooled->SetDamage(damage, nullptr);
    PlayerShield::LetPass(projectile);
    // This place in front of the weapon is used if there is neither a fire point nor a muzzle in
    // the list.
    Vector3 from = transform.Position() + transform.Forward();
    if (firePoint)
        from = firePoint->Position();
    else if (attachmentManager && !attachmentManager->GetAllMuzzles().empty())
        from = attachmentManager->GetAllMuzzles().front()->transform.Position();
    // The projectile is detached and placed before it is activated, so that its OnEnable already
    // finds it at the start of the shot.
    projectile.GetTransform().SetParent(nullptr);
    projectile.GetTransform().SetPose(StartOfShot(from), way);
    projectile.SetActive(true);
}

// Plays the sound and animation but leaves the count alone; the filling methods change it. A
// cycled reload uses its own animation whether or not rounds are left.
void Weapon::Reload() {
    if (animator) animator->SetBool(AHashes::Reloading, true);
    Sounds().PlayOneShot(HasAmmunition() ? audioClipReload : audioClipReloadEmpty, {.automaticCleanup = false});
    if (animator) animator->Play(cycledReload ? "Reload Open" : HasAmmunition() ? "Reload" : "Reload Empty", 0, 0);
}

IAudioManagerService& Weapon::Sounds() const { return Bootstraper::Get<IAudioManagerService>(); }

void Weapon::InitMagazine() {
    if (!attachmentManager) attachmentManager = GetComponent<WeaponAttachmentManagerBehaviour>();
    if (attachmentManager) magazineBehaviour = attachmentManager->GetEquippedMagazine();
    Log::Info(std::string("InitMagazine magazineBehaviour: ") + (magazineBehaviour ? "True" : "False"));
}

void Weapon::SetAmmunitionTotal() {
    Log::Info(Name() + " SetAmmunitionTotal() " + std::to_string(GetAmmunitionTotal()));
    ammunitionCurrent = GetAmmunitionTotal();
}

void Weapon::FillAmmunition(int amount) {
    if (!magazineBehaviour) InitMagazine();
    Log::Info("FillAmmunition " + std::to_string(amount));
    const int total = GetAmmunitionTotal();
    // An amount of 0 means a full magazine, and a negative amount takes rounds away. With 25 of 30
    // rounds, adding 10 gives 30. The inner max keeps the upper limit from falling below 0, which
    // clamp does not allow.
    ammunitionCurrent = amount == 0 ? total : std::clamp(ammunitionCurrent + amount, 0, std::max(total, 0));
}

void Weapon::FillAmmunitionX2() {
    if (!magazineBehaviour) InitMagazine();
    // This may exceed the magazine on purpose. A later FillAmmunition brings the count back within
    // it: 60 + 5 becomes 30 with a magazine of 30.
    ammunitionCurrent = std::max(GetAmmunitionTotal() * 2, 0);
    Log::Info("FillAmmunitionX2() ammunitionCurrent: " + std::to_string(ammunitionCurrent) + "/" +
              std::to_string(GetAmmunitionTotal()) + ",");
}

void Weapon::SetSlideBack(int back) {
    // The animator is looked up here too, so the call also works before Wake.
    if (!animator) animator = GetComponent<Animator>();
    if (animator) animator->SetBool("Slide Back", back != 0);
}

void Weapon::EjectCasing() {
    if (prefabCasing && socketEjection)
        PlayerShield::LetPass(Instantiate(*prefabCasing, socketEjection->Position(), socketEjection->Rotation()));
}

void Weapon::MuzzleEmit() {
    if (muzzleFlash) muzzleFlash->Emit();
}

bool Weapon::TryGetHit(RaycastHit& hit, uint32_t layerMask, bool ignoreTriggers) const {
    if (!playerCamera) return false;
    // The ray starts at the camera and not at the muzzle, so it hits what the player looks at, up
    // to 40 metres away. A miss still overwrites hit.
    hit = Physics().Raycast({playerCamera->Position(), playerCamera->Forward()}, 40, layerMask,
                            ignoreTriggers ? Triggers::Ignore : Triggers::Include);
    return bool(hit);
}

bool Weapon::IsFireButtonPressed() const {
    // A holstered weapon never counts as fired. After that the input manager decides alone if
    // there is one, and the character's own button state is just the fallback.
    if (characterBehaviour && characterBehaviour->IsHolstered()) return false;
    if (const auto* input = UserInputManager::Instance()) return input->ShootButtonPressed();
    return characterBehaviour && characterBehaviour->IsHoldingButtonFire();
}

// A derived class that overrides this must call it, as WaterGun does, or the collected delay would
// carry over to the next press.
void Weapon::Update() {
    if (IsFireButtonPressed()) return;
    delayTime = 0;
    hasShot = false;
}

}  // namespace game::Ombrevo::Kestrune
