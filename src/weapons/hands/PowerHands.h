#pragma once

#include "engine/render/ParticleSystem.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "weapons/Weapon.h"

namespace game {

// A tool that takes the place of the player's hands.
class HandsOfPower : public Ombrevo::Kestrune::Weapon {
public:
    Ref<GameObject> playerHandsRenderer;  // his ordinary ones

    void OnEnable() override;
    void OnDisable() override;

protected:
    // Moves one of the shapes of the hands to this weight, 0 to 100, by so much a second.
    Routine Blend(Ref<SkinnedMeshRenderer> hands, int shape, float goal, float speed);
    Camera* Eyes() const;
};

// Hums, glows, and then shoots from both palms what knocks everything over.
class IronManHands : public HandsOfPower {
public:
    Ref<SkinnedMeshRenderer> handsRenderer;  // its first shape pushes the palms
    std::vector<Ref<Transform>> projectileSpawnPoints;
    std::vector<Ref<ParticleSystem>> glowingFxs;
    Ref<AudioSource> audioSource;
    AudioClipRef shotSound, chargingSound;
    Ref<GameObject> ironHandProjectilePrefab;
    float animationSpeed = 50;  // weight a second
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

// Pushes a lightning ball out.
class LightningBallHands : public HandsOfPower {
public:
    Ref<SkinnedMeshRenderer> handsRenderer;  // its shapes turn the palms and push the hands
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
};

// Two fingers that shoot.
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
