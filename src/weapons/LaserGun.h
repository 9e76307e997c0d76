#pragma once

#include "engine/render/LineRenderer.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "weapons/Weapon.h"

namespace game {

class CombatActorHealth;

// A beam for as long as the fire button is held, to whatever lies below the crosshair. It hurts without a break and
// sets off bombs. With heating it has to cool down after some seconds.
class LaserGun : public Ombrevo::Kestrune::Weapon {
public:
    Ref<LineRenderer> laserFx;
    Ref<Transform> hitFx;
    Ref<Transform> rotateableThing;
    float rotationSpeed = 12;            // degrees in a sixtieth of a second; so is the damage
    bool useBledshapeAnimation = false;  // its first other shape is that of a gun that fires
    Ref<SkinnedMeshRenderer> meshRenderer;
    bool useHeating = true;
    float heatingTime = 6;  // seconds

    void Fire(float spreadMultiplier = 1) override;

    void OnEnable() override;
    void OnDisable() override;
    void LateUpdate() override;

private:
    void Shine();
    void Strike(const RaycastHit& hit);
    void CoolDown();
    void ShowHeat() const;
    void ShowPose(bool fires);

    float speed = 0;    // of the turning part
    float heating = 0;  // seconds
    bool overheat = false;
    bool shootAnimationPlayed = false;
    Ref<Transform> lastTransform;  // what it hit last
    Ref<CombatActorHealth> actor;  // and whose body that was
};

}  // namespace game
