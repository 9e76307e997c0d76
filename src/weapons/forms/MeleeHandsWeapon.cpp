#include "weapons/forms/MeleeHandsWeapon.h"

#include "actors/AreaBlow.h"
#include "actors/CombatActorHealth.h"
#include "engine/anim/Animator.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/Coroutine.h"
#include "engine/base/RandomSource.h"
#include "player/LocalPlayer.h"
#include "weapons/CharacterKinematics.h"

namespace game {

using Ombrevo::Kestrune::CharacterKinematics;
using Ombrevo::Kestrune::Weapon;

constexpr int actionsLayer = 2;  // layer of the arms' animator with the actions for weapons

void MeleeHandsWeapon::Wake() {
    Weapon::Wake();
    _lastAttackTime = Time().RealNow() - fireDelay;
}

void MeleeHandsWeapon::OnEnable() {
    if (!_characterKinematics) _characterKinematics = GetComponentInParent<CharacterKinematics>(true);
    if (!_mainAnimator && _characterKinematics) _mainAnimator = _characterKinematics->characterAnimator;
    StartRoutine(TakeArms());
}

// Lets only the clips move the arms, since these hands hold no weapon.
Routine MeleeHandsWeapon::TakeArms() {
    co_await NextFrame();
    co_await NextFrame();
    if (_characterKinematics) _characterKinematics->SetEnabled(false);
    if (_mainAnimator) _mainAnimator->SetLayerWeight(actionsLayer, 0);
}

void MeleeHandsWeapon::OnDisable() {
    StopAllRoutines();
    // The whole player was switched off, and will be switched on together with these hands.
    if (gameObject.ActiveSelf()) return;
    if (_characterKinematics) _characterKinematics->SetEnabled(true);
    if (_mainAnimator) _mainAnimator->SetLayerWeight(actionsLayer, 1);
}

void MeleeHandsWeapon::LateUpdate() {
    const double now = Time().RealNow();
    // In slow motion the last attack may still go on, and must not start anew.
    if (!IsFireButtonPressed() || attack.IsRunning() || now - _lastAttackTime <= fireDelay) return;
    _lastAttackTime = now;
    if (_mainAnimator) _mainAnimator->CrossFade("Fire", 0.05f, _mainAnimator->LayerIndex("Layer Overlay"));
    attack = StartRoutine(Attack());
}

void MeleeHandsWeapon::PlaySwing() {
    if (!_sfx) return;
    _sfx->pitch = Random().Range(0.9f, 1.1f);
    _sfx->PlayOneShot(_sfx->clip);
}

Routine MeleeHandsWeapon::Attack() {
    PlaySwing();
    co_await Seconds(0.3f);
    PlaySwing();
    std::vector<Ref<CombatActorHealth>> struck;
    if (LocalPlayer* player = LocalPlayer::Instance())
        for (CombatActorHealth* actor : ActorsAround(player->TargetTransform(), _attackDistance, _attackAngle)) {
            struck.emplace_back(actor);
            DealDamage(*actor);
        }
    co_await Seconds(_hitDelay);
    OnHitEffect();
    for (const auto& actor : struck)
        if (actor) OnHit(*actor);
}

void MeleeHandsWeapon::DealDamage(CombatActorHealth& actor) { actor.TakeHit({.amount = damage, .by = *this}); }

void MeleeHandsWeapon::Push(CombatActorHealth& actor) { KnockAway(actor, transform.Position(), _pushForce); }

void MeleeHandsWeapon::ShowFx() {
    if (!_fx) return;
    _fx->gameObject.SetActive(true);
    _fx->Play();
}

void MeleeHandsWeapon::HideFx() {
    if (_fx) _fx->gameObject.SetActive(false);
}

// --- The hands of two monsters ---

void HuggyWuggyHands::DealDamage(CombatActorHealth& actor) { actor.TakeHit({.amount = actor.maxHP / 2, .by = *this}); }

void HuggyWuggyHands::OnHitEffect() {
    ShowFx();
    if (_impactSfx) _impactSfx->Play();
}

void TheRamHands::Wake() {
    MeleeHandsWeapon::Wake();
    ShowFx();
}

void TheRamHands::OnEnable() {
    MeleeHandsWeapon::OnEnable();
    for (const auto& trail : _handTrails) {
        if (!trail) continue;
        trail->gameObject.SetActive(true);
        trail->Play();
    }
}

void TheRamHands::OnDisable() {
    MeleeHandsWeapon::OnDisable();
    for (const auto& trail : _handTrails)
        if (trail) trail->gameObject.SetActive(false);
}

}  // namespace game
