#include "online/session/bl_Gun.h"

#include <algorithm>
#include <utility>

#include "core/GunId.h"
#include "core/Layers.h"
#include "engine/anim/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "modes/roleplay/quests/QuestManager.h"
#include "online/lobby/GameMode.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "online/session/ShotsOfPlayers.h"
#include "online/session/bl_CameraShakerBase.h"
#include "online/session/bl_GameData.h"
#include "online/session/bl_ObjectPooling.h"
#include "online/session/bl_PlayerNetwork.h"
#include "online/session/bl_PlayerReferences.h"
#include "online/session/bl_ProjectileBase.h"
#include "online/session/bl_RecoilBase.h"
#include "online/session/bl_WeaponAnimationBase.h"
#include "online/session/bl_WeaponFXBase.h"
#include "player/CrosshairController.h"
#include "player/GamePlayStatsTracker.h"
#include "player/UserInputManager.h"
#include "weapons/Crowbar.h"
#include "world/MapBarrier.h"

namespace game::TarnwickOnline {

namespace {

void OpenCrosshair() {
    if (auto* crosshair = CrosshairController::Instance()) crosshair->AddCrosshairRecoil();
}

}  // namespace

const bl_GunInfo& bl_Gun::Info() const { return bl_GameData::Instance().GetWeapon(GunID); }

// --- Rounds ---

void bl_Gun::Initialized() {
    if (std::exchange(isInitialized, true)) return;
    const bool counted = bl_GameData::Instance().AmmoType == bl_GameData::AmmunitionType::Bullets;
    bulletsLeft = bulletsPerClip;
    remainingClips = numberOfClips * (counted ? bulletsPerClip : 1);
    if (customWeapon) customWeapon->Initialitate(*this);
}

void bl_Gun::SetBulletsLeft(int rounds) {
    bulletsLeft = rounds;
    bl_EventHandler::onLocalPlayerAmmoUpdate->Raise(rounds);
}

void bl_Gun::SetAmmunition(int bullets, int clips) {
    const bool counted = bl_GameData::Instance().AmmoType == bl_GameData::AmmunitionType::Bullets;
    remainingClips = std::clamp(clips, 0, maxNumberOfClips * (counted ? bulletsPerClip : 1));
    SetBulletsLeft(std::clamp(bullets, 0, BulletsPerMagazine()));
}

void bl_Gun::FillMagazine() {
    if (bl_GameData::Instance().AmmoType == bl_GameData::AmmunitionType::Clips)
        return SetBulletsLeft(BulletsPerMagazine());
    const int missing = BulletsPerMagazine() - bulletsLeft;
    const int rounds = HaveInfinityAmmo ? missing : std::min(remainingClips, missing);
    if (!HaveInfinityAmmo) remainingClips -= rounds;
    SetBulletsLeft(bulletsLeft + rounds);
}

bool bl_Gun::OnPickUpAmmo(int bullets, int projectiles, int gunId) {
    const int rounds = UsesProjectiles() ? projectiles : bullets;
    if (gunId != GunID || rounds <= 0) return false;
    const int most = maxNumberOfClips * bulletsPerClip;
    if (remainingClips >= most) return false;
    remainingClips = std::min(remainingClips + rounds, most);
    return true;
}

void bl_Gun::Reload(float delay) {
    const bool useless = bulletsLeft >= BulletsPerMagazine() || (remainingClips <= 0 && !HaveInfinityAmmo);
    if (!isReloading && !useless && gameObject.ActiveInHierarchy()) StartRoutine(ReloadInTime(delay));
}

Routine bl_Gun::ReloadInTime(float delay) {
    isReloading = true;
    stopsReload = false;
    co_await Seconds(delay);
    ShowHands(PlayerFPState::Reloading);
    if (reloadPer == ReloadPer::Bullet) {
        co_await InsertRounds();
    } else {
        const float time = Info().ReloadTime;
        if (WeaponAnimation) WeaponAnimation->PlayReload(time, bulletsPerClip, bl_WeaponAnimationBase::None);
        if (auto* sound = GetComponent<AudioSource>()) sound->PlayOneShot(ReloadSound);
        co_await Seconds(time);
        if (bl_GameData::Instance().AmmoType == bl_GameData::AmmunitionType::Clips && !HaveInfinityAmmo)
            --remainingClips;
        FillMagazine();
    }
    isReloading = false;
    ShowHands(PlayerFPState::Idle);
}

// Inserts one round after the other, until the gun is full or the player shoots.
Routine bl_Gun::InsertRounds() {
    const float time = Info().ReloadTime / float(std::max(bulletsPerClip, 1));
    if (WeaponAnimation)
        WeaponAnimation->PlayReload(time, BulletsPerMagazine() - bulletsLeft, bl_WeaponAnimationBase::SplitReload);
    do {
        if (auto* sound = GetComponent<AudioSource>()) sound->PlayOneShot(ReloadSound);
        co_await Seconds(time);
        if (!HaveInfinityAmmo) --remainingClips;
        SetBulletsLeft(bulletsLeft + 1);
    } while (!pulled && !stopsReload && bulletsLeft < BulletsPerMagazine() && (remainingClips > 0 || HaveInfinityAmmo));
    if (WeaponAnimation) WeaponAnimation->CancelReload();
}

// --- In the player's hands ---

// A reload that was cut off by a change of guns begins anew.
void bl_Gun::OnEnable() {
    if (std::exchange(reloadWasCutOff, false) || bulletsLeft <= 0) Reload(0.2f);
}

void bl_Gun::OnDisable() {
    StopAllRoutines();
    if (std::exchange(pulled, false) && customWeapon) customWeapon->OnFireUp();
    reloadWasCutOff = std::exchange(isReloading, false);
    pendingFirstShot = isBursting = isFiring = false;
    ShowHands(PlayerFPState::Idle);
}

void bl_Gun::Update() {
    const auto* input = UserInputManager::Instance();
    const bool pressed = input && input->ShootButtonPressed();
    if (pressed)
        PullTrigger();
    else if (std::exchange(pulled, false) && customWeapon)
        customWeapon->OnFireUp();
    constexpr float rest = 0.12f;  // seconds after a shot until the player no longer counts as firing
    if (isFiring && !pressed && Time().Now() > lastShotTime + rest) {
        isFiring = false;
        if (!isReloading) ShowHands(PlayerFPState::Idle);
    }
    spread = Math::MoveTowards(spread, isFiring ? spreadMax : spreadMin,
                               (isFiring ? spreadPerSecond : decreaseSpreadPerSec) * Time().Delta());
}

// Tells the other players what the hands do.
void bl_Gun::ShowHands(PlayerFPState state) {
    FPState = state;
    const auto* player = GetComponentInParent<bl_PlayerReferences>(true);
    if (player && player->playerNetwork) player->playerNetwork->FPState = state;
}

// --- The trigger ---

void bl_Gun::PullTrigger() {
    if (!std::exchange(pulled, true)) stopsReload = bulletsLeft > 0;
    if (isReloading) return;
    if (bulletsLeft <= 0) return FireEmpty();
    const auto* player = bl_PlayerReferences::LocalPlayer();
    const auto* legs = player ? player->firstPersonController.Get() : nullptr;
    if (legs && legs->State == PlayerState::Running && !bl_GameData::Instance().CanFireWhileRunning) return;
    TryFire(false);
    if (WeaponType == GunType::Machinegun) TryFire(true);
}

// Without any round left, the player changes to the crowbar, which needs none. In the role-play city he keeps the gun,
// and loses the jobs for which it was needed.
void bl_Gun::FireEmpty() {
    if (!IsEmpty()) return Reload(0.2f);
    if (Time().Now() < nextFireTime) return;
    constexpr float pause = 0.4f;  // seconds between clicks
    nextFireTime = Time().Now() + pause;
    if (auto* sound = GetComponent<AudioSource>()) sound->PlayOneShot(DryFireSound);
    OpenCrosshair();
    if (NetCore::LastSelectedRoom().Mode == GameMode::RolePlay) {
        if (auto* jobs = QuestManager::Instance()) jobs->OutOfAmmo();
    } else if (auto* guns = GetComponentInParent<bl_GunManager>(true)) {
        guns->ChangeTo(GunId::Crowbar);
    }
}

void bl_Gun::TryFire(bool automatic) {
    const auto* player = bl_PlayerReferences::LocalPlayer();
    const auto* legs = player ? player->firstPersonController.Get() : nullptr;
    const bool running = legs && legs->State == PlayerState::Running;
    const double pause = Time().Now() - std::exchange(lastShotTime, Time().Now());
    if (pendingFirstShot) return;
    if (running && delayFireOnSprinting > 0 && pause > (automatic ? 5 : 2) * Info().FireRate)
        StartRoutine(FireLater(automatic));
    else
        GunTypeFire(automatic);
}

Routine bl_Gun::FireLater(bool automatic) {
    pendingFirstShot = true;
    co_await Seconds(delayFireOnSprinting);
    pendingFirstShot = false;
    GunTypeFire(automatic);
}

void bl_Gun::GunTypeFire(bool automatic) {
    if (customWeapon) return FireCustom();
    const double now = Time().Now();
    switch (WeaponType) {
        case GunType::Machinegun:
            if (!automatic) return;
            nextFireTime = std::max(nextFireTime, now - Time().Delta());
            while (nextFireTime <= now && bulletsLeft > 0) {
                nextFireTime += 0.1 * Info().FireRate;
                FireOneShot();
                SpendRound();
            }
            return;
        case GunType::Shotgun: return FireInTurn(pelletsPerShot);
        case GunType::Pistol:
        case GunType::Sniper: return FireInTurn(1);
        case GunType::Burst:
            if (!isBursting && now >= nextFireTime) StartRoutine(FireBurst());
            return;
        case GunType::Knife:
            if (now >= nextFireTime) Strike();
            return;
        default: return;  // all others are only held
    }
}

// Hand tools and launchers decide themselves how often they do something.
void bl_Gun::FireCustom() {
    const double now = Time().Now();
    const bool due = now >= nextFireTime;
    if (WeaponType == GunType::Shocker) {
        if (!due) return;
        nextFireTime = now;
        customWeapon->OnFireDown();
        return SpendRound();
    }
    customWeapon->OnFireDown();
    if (!due || WeaponType == GunType::Launcher) return;
    nextFireTime = now + Info().FireRate;
    if (WeaponAnimation) WeaponAnimation->PlayFire(bl_WeaponAnimationBase::None);
}

// Fires as often as the gun's rate says, also when a frame lasts longer than a shot, or some clicks come too early. A
// click after a pause fires only once.
void bl_Gun::FireInTurn(int pellets) {
    constexpr float click = 0.12f;  // seconds for which a click holds the trigger
    const double now = Time().Now();
    nextFireTime = std::max(nextFireTime, now - std::max(Time().Delta(), Info().FireRate - click));
    while (nextFireTime < now && bulletsLeft > 0) {
        for (int i = 0; i < pellets; ++i) FireOneShot();
        SpendRound();
    }
}

Routine bl_Gun::FireBurst() {
    isBursting = true;
    for (int i = 0; i < roundsPerBurst && bulletsLeft > 0; ++i) {
        FireOneShot();
        SpendRound();
        co_await Seconds(lagBetweenBurst);
    }
    isBursting = false;
}

void bl_Gun::SpendRound() {
    nextFireTime += Info().FireRate;
    isFiring = true;
    ShowHands(PlayerFPState::Firing);
    ShowShot();
    if (WeaponAnimation) WeaponAnimation->PlayFire(isAiming ? bl_WeaponAnimationBase::Aiming : 0);
    if (weaponFX) weaponFX->PlayFireFX();
    if (shell && ejectionPoint) Instantiate(*shell, ejectionPoint->Position(), ejectionPoint->Rotation());
    OpenCrosshair();
    if (const auto* player = bl_PlayerReferences::LocalPlayer()) {
        if (player->recoil) player->recoil->SetRecoil({RecoilAmount, RecoilSpeed});
        if (player->cameraShaker) player->cameraShaker->SetShake(shakerPresent, "fire");
    }
    SetBulletsLeft(bulletsLeft - 1);
    if (auto* statistics = GamePlayStatsTracker::Instance()) statistics->AddBulletShot(1);
    bl_EventHandler::onLocalPlayerFire->Raise(GunID);
    if (bulletsLeft <= 0 && AutoReload) Reload(0.2f);
}

void bl_Gun::ShowShot() const {
    if (auto* animator = GetComponent<Animator>()) animator->Play("Fire", 0, 0);
    auto* sound = GetComponent<AudioSource>();
    if (!sound) return;
    if (FireSound) sound->pitch = Random().Range(1.0f, 1.5f);
    sound->PlayOneShot(FireSound ? FireSound : sound->clip);
}

// --- Bullets and blows ---

void bl_Gun::FireOneShot() {
    const auto* player = bl_PlayerReferences::LocalPlayer();
    const auto pool = bl_ObjectPooling::Instance();
    if (!player || !player->playerCamera || !pool) return;
    const Ray aim = player->Aim();
    const RaycastHit target = Physics().Raycast(aim, float(Info().Range), HittableLayers(), Triggers::Ignore);
    const Vector3 point = target ? target.point : aim.At(float(Info().Range));
    Vector3 from = muzzlePoint ? muzzlePoint->Position() : aim.origin;
    if (Vector3::Dot(point - from, aim.direction) < 0.1f) from = aim.origin;  // the target touches the barrel

    BulletSettings = {};
    BulletSettings.WeaponName = Info().Name;
    BulletSettings.Damage = float(Info().Damage);
    BulletSettings.Position = player->transform.Position();
    BulletSettings.ImpactForce = impactForce;
    BulletSettings.Speed = bulletSpeed;
    BulletSettings.Range = float(Info().Range);
    BulletSettings.DropFactor = bulletDropFactor;
    BulletSettings.WeaponID = GunID;
    BulletSettings.IsLocalPlayer = true;
    if (const NetworkView* view = ViewOf(player->gameObject)) BulletSettings.ActorViewID = view->Id();
    BulletSettings.SetInaccuracity(spread, defaultSpreadRange);
    GameObject* shot = pool->Instantiate(BulletName, from, Quaternion::LookRotation(point - from));
    if (auto* bullet = shot ? shot->GetComponent<bl_ProjectileBase>() : nullptr) bullet->InitProjectile(BulletSettings);
    if (player->playerNetwork) player->playerNetwork->ReplicateFire(WeaponType, point, BulletSettings.Inaccuracity);
}

void bl_Gun::Strike() {
    nextFireTime = Time().Now() + Info().FireRate;
    isFiring = true;
    ShowHands(PlayerFPState::Firing);
    if (crowbarAnimationAndHit) crowbarAnimationAndHit->Fire();
    StartRoutine(HitPlayersBefore());
    const auto* player = bl_PlayerReferences::LocalPlayer();
    if (player && player->playerNetwork) player->playerNetwork->ReplicateFire(WeaponType);
    bl_EventHandler::onLocalPlayerFire->Raise(GunID);
}

// Hits players in front of this one. The swing itself only meets actors.
Routine bl_Gun::HitPlayersBefore() {
    co_await Seconds(0.19f);
    const auto* player = bl_PlayerReferences::LocalPlayer();
    if (!player) co_return;
    constexpr float reach = 2.5f, width = 50;  // metres, degrees to either side
    std::vector<Hittable*> struck;
    BulletData blow;
    blow.WeaponID = GunID;
    blow.Position = player->transform.Position();
    constexpr uint32_t others = Layer::Mask(Layer::Local);
    for (const Collider* part : Physics().OverlapSphere(blow.Position + Vector3::Up, reach, others)) {
        Hittable* other = Hittable::Above(*part, Hittable::Kind::Player);
        const Vector3 place = part->transform.Position(), way = (place - blow.Position).WithY(0);
        if (!other || std::ranges::count(struck, other) || Vector3::Angle(way, player->transform.Forward()) > width ||
            FindWall(player->Aim().origin, place))
            continue;
        struck.push_back(other);
        other->TakeHit(HitOf(blow, float(Info().Damage), place));
    }
}

}  // namespace game::TarnwickOnline
