#pragma once

#include "engine/render/ParticleSystem.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "weapons/Weapon.h"

namespace game {

// The base of tools that replace the player's hands by others.
class HandsOfPower : public Ombrevo::Kestrune::Weapon {
public:
    Ref<GameObject> playerHandsRenderer;  // the player's usual hands; hidden meanwhile

    void OnEnable() override;
    void OnDisable() override;

protected:
    // Moves a blend shape of the hands to the weight `goal`, from 0 to 100, by `speed` a second.
    Routine Blend(Ref<SkinnedMeshRenderer> hands, int shape, float goal, float speed);
    Camera* Eyes() const;
};

// Hands that hum and glow, and then shoot projectiles from both palms. These knock over everything that they hit.
class IronManHands : public HandsOfPower {
public:
    Ref<SkinnedMeshRenderer> handsRenderer;  // blend shape 0 pushes the palms forward
    std::vector<Ref<Transform>> projectileSpawnPoints;
    std::vector<Ref<ParticleSystem>> glowingFxs;
    Ref<AudioSource> audioSource;
    AudioClipRef shotSound, chargingSound;
    Ref<GameObject> ironHandProjectilePrefab;
    float animationSpeed = 50;  // blend shape weight, 0 to 100, in a second
    float maxDistance = 200;
    float minValue = 0, maxValue = 100, midValue = 35;

    void Fire(float spreadMultiplier = 1) override;
    void OnDisable() override;

private:
    Routine Attack();
    Routine PushPalms();
    void ShowGlow(bool on) const;

    RoutineHandle attack, palms;
};

// Hands that push out a ball of lightning.
class LightningBallHands : public HandsOfPower {
public:
    Ref<SkinnedMeshRenderer> handsRenderer;  // blend shapes: 0 turns the palms, 1 pushes the hands forward
    Ref<Transform> projectileSpawnPoint;
    Ref<GameObject> lightningBallProjectilePrefab;
    Ref<AudioSource> sound;
    float palmAnimationSpeed = 200, minRotationValue = 0, maxRotationValue = 80, midRotationValue = 50;
    float handAnimationSpeed = 200, minHandPosValue = 20, maxHandPosValue = 85, midHandPosValue = 50;

    void Fire(float spreadMultiplier = 1) override;
    void FireProjectile();

private:
    Routine TurnPalms();
    Routine PushHands();

    RoutineHandle palms, hands;
    bool holdsBall = false;  // the ball of the last push is still to come
};

// A hand that shoots sparks with two fingers.
class PistolHand : public HandsOfPower {
public:
    float power = 7;  // newton seconds
    Ref<Transform> muzzle;
    Ref<AudioSource> sound;

    void Fire(float spreadMultiplier = 1) override;
    void Wake() override;

private:
    Ref<ParticleSystem> muzzleFx;
};

}  // namespace game
