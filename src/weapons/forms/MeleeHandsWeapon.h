#pragma once

#include <vector>

#include "engine/render/ParticleSystem.h"
#include "weapons/Weapon.h"

namespace game {

class CombatActorBase;
class CombatActorHealth;
namespace Ombrevo::Kestrune {
class CharacterKinematics;
}

// The bare hands of a monster. While the fire button is held they strike again and again at all actors in front of the
// player, and knock them away a moment later.
class MeleeHandsWeapon : public Ombrevo::Kestrune::Weapon {
public:
    float _attackDistance = 5;  // metres
    float _pushForce = 2000;
    float _attackAngle = 90;  // degrees to either side
    float _hitDelay = 0.4f;   // seconds from the damage until the actors are knocked away
    Ref<Animator> _mainAnimator;
    Ref<AudioSource> _sfx;
    Ref<ParticleSystem> _fx;

    void Fire(float) override {}  // LateUpdate checks the fire button instead

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;

protected:
    virtual void DealDamage(CombatActorHealth& actor);
    virtual void OnHit(CombatActorHealth& actor) { Push(actor); }
    virtual void OnHitEffect() {}
    void Push(CombatActorHealth& actor);
    void ShowFx();
    void HideFx();

private:
    Routine TakeArms();
    Routine Attack();
    void PlaySwing();

    Ref<Ombrevo::Kestrune::CharacterKinematics> _characterKinematics;
    RoutineHandle attack;
    double _lastAttackTime = 0;  // real seconds
};

// Hands that kill with two blows. They push nobody.
class HuggyWuggyHands : public MeleeHandsWeapon {
public:
    Ref<AudioSource> _impactSfx;

protected:
    void DealDamage(CombatActorHealth& actor) override;
    void OnHit(CombatActorHealth&) override {}
    void OnHitEffect() override;
};

// Hands whose fists leave trails.
class TheRamHands : public MeleeHandsWeapon {
public:
    std::vector<Ref<ParticleSystem>> _handTrails;

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace game
