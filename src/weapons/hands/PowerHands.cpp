#include "weapons/hands/PowerHands.h"

#include "core/Format.h"
#include "core/Layers.h"
#include "engine/anim/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Coroutine.h"
#include "engine/math/MathHelpers.h"
#include "engine/physics/Body.h"
#include "engine/physics/PhysicsWorld.h"
#include "engine/render/Camera.h"
#include "engine/render/ParticleSystem.h"
#include "player/GamePlayStatsTracker.h"
#include "player/LocalPlayer.h"
#include "player/ShootButton.h"
#include "weapons/PlayerShield.h"
#include "weapons/hands/IronHandProjectile.h"
#include "weapons/hands/LightningBallProjectile.h"
#include "world/GrenadeScript.h"

namespace game {

void HandsOfPower::OnEnable() {
    if (playerHandsRenderer) playerHandsRenderer->SetActive(false);
}

void HandsOfPower::OnDisable() {
    if (playerHandsRenderer) playerHandsRenderer->SetActive(true);
}

Camera* HandsOfPower::Eyes() const {
    const LocalPlayer* player = LocalPlayer::Instance();
    return player ? player->Eyes() : nullptr;
}

Routine HandsOfPower::Blend(Ref<SkinnedMeshRenderer> hands, int shape, float goal, float speed) {
    while (hands && hands->BlendShape(shape) * 100 != goal) {
        const float weight = Math::MoveTowards(hands->BlendShape(shape) * 100, goal, speed * Time().Delta());
        hands->SetBlendShape(shape, std::abs(weight - goal) < 1e-3f ? goal / 100 : weight / 100);
        if (std::abs(weight - goal) < 1e-3f) co_return;
        co_await NextFrame();
    }
}

// --- Iron hands ---

void IronManHands::Fire(float) {
    // A held button fires again before the hands are charged, and must not start the charge anew.
    if (IsRepeatedShot() && attack.IsRunning()) return;
    StopRoutine(attack);
    attack = StartRoutine(Attack());
}

void IronManHands::OnDisable() {
    HandsOfPower::OnDisable();
    ShowGlow(false);
}

void IronManHands::ShowGlow(bool on) const {
    for (const auto& glow : glowingFxs) {
        if (!glow) continue;
        glow->gameObject.SetActive(on);
        if (on) glow->Play();
    }
}

Routine IronManHands::Attack() {
    if (audioSource) audioSource->PlayOneShot(chargingSound);
    ShowGlow(true);
    co_await Seconds((chargingSound ? chargingSound->Length() : 0.2f) - 0.2f);
    StopRoutine(palms);
    palms = StartRoutine(PushPalms());
    co_await Seconds(0.2f);
    ShowGlow(false);
    const Camera* eyes = Eyes();
    if (!eyes || !ironHandProjectilePrefab) co_return;
    const Ray view{eyes->transform.Position(), eyes->transform.Forward()};
    const RaycastHit hit = Physics().Raycast(view, maxDistance, ~Layer::Mask(Layer::Character), Triggers::Ignore);
    const Vector3 target = hit ? hit.point : view.origin + view.direction * maxDistance;
    for (const auto& point : projectileSpawnPoints) {
        if (!point) continue;
        GameObject& shot = Instantiate(*ironHandProjectilePrefab, point->Position(), point->Rotation());
        PlayerShield::LetPass(shot);
        shot.SetActive(true);
        if (auto* projectile = shot.GetComponent<IronHandProjectile>()) projectile->Activate(target);
    }
    if (audioSource) audioSource->PlayOneShot(shotSound);
}

// Moves the palms down, up, and half way down again. A step is skipped if the palms are there already.
Routine IronManHands::PushPalms() {
    if (!handsRenderer) co_return;
    co_await Blend(handsRenderer, 0, minValue, animationSpeed);
    co_await Blend(handsRenderer, 0, maxValue, animationSpeed);
    co_await Blend(handsRenderer, 0, midValue, animationSpeed);
}

// --- Lightning hands ---

void LightningBallHands::Fire(float) {
    // In slow motion a held button fires again before the ball is released, and must not begin the push anew.
    if (IsRepeatedShot() && palms.IsRunning() && holdsBall) return;
    holdsBall = true;
    StopRoutine(palms);
    StopRoutine(hands);
    palms = StartRoutine(TurnPalms());
    hands = StartRoutine(PushHands());
}

void LightningBallHands::FireProjectile() {
    if (!lightningBallProjectilePrefab || !projectileSpawnPoint) return;
    GameObject& ball = Instantiate(*lightningBallProjectilePrefab, StartOfShot(projectileSpawnPoint->Position()),
                                   projectileSpawnPoint->Rotation());
    ball.SetActive(true);
    if (auto* projectile = ball.GetComponent<LightningBallProjectile>())
        projectile->Activate(projectileSpawnPoint->Forward());
    if (sound) sound->PlayOneShot(sound->clip);
}

// Turns the palms. The ball is released when they pass the middle on their way back.
Routine LightningBallHands::TurnPalms() {
    if (!handsRenderer) co_return;
    co_await Blend(handsRenderer, 0, maxRotationValue, palmAnimationSpeed);
    co_await Blend(handsRenderer, 0, midRotationValue, palmAnimationSpeed);
    holdsBall = false;
    FireProjectile();
    co_await Blend(handsRenderer, 0, minRotationValue, palmAnimationSpeed);
    co_await Blend(handsRenderer, 0, midRotationValue, palmAnimationSpeed);
}

Routine LightningBallHands::PushHands() {
    if (!handsRenderer) co_return;
    for (const float goal : {maxHandPosValue, minHandPosValue, midHandPosValue})
        co_await Blend(handsRenderer, 1, goal, handAnimationSpeed);
}

// --- Finger pistol ---

void PistolHand::Wake() {
    Weapon::Wake();
    if (muzzle) muzzleFx = Ref<ParticleSystem>(muzzle->GetComponent<ParticleSystem>());
}

void PistolHand::Fire(float) {
    if (ShootButton* button = ShootButton::Instance()) button->CancellPress();
    if (muzzleFx) {
        muzzleFx->gameObject.SetActive(true);
        muzzleFx->Play();
    }
    if (animator) animator->Play("Fire", 0, 0);
    if (sound) sound->PlayOneShot(sound->clip);
    if (prefabProjectile && muzzle) {
        GameObject& shot = Instantiate(*prefabProjectile, StartOfShot(muzzle->Position()), transform.Rotation());
        PlayerShield::LetPass(shot);
        shot.SetActive(true);
        if (Body* body = shot.GetComponent<Body>()) body->AddForce(transform.Forward() * power, ForceMode::Impulse);
        if (auto* grenade = shot.GetComponent<Ombrevo::Kestrune::Legacy::GrenadeScript>()) grenade->Activate();
    }
    if (auto* statistics = GamePlayStatsTracker::Instance()) statistics->AddBulletShot(1);
    Log::Info(Format("{0} Fire() ammunitionCurrent: {1}", Name(), ammunitionCurrent));
}

}  // namespace game
