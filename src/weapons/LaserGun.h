#pragma once

#include "engine/render/LineRenderer.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "weapons/Weapon.h"

namespace game {

class CombatActorHealth;

// Shoots a beam at the thing below the crosshair while the fire button is held. The beam hurts all the time and sets
// off bombs. With useHeating the gun has to cool down after some seconds.
class LaserGun : public Ombrevo::Kestrune::Weapon {
public:
    Ref<LineRenderer> laserFx;
    Ref<Transform> hitFx;
    Ref<Transform> rotateableThing;
    float rotationSpeed = 12;  // degrees in a sixtieth of a second; the damage is also for a sixtieth of a second
    bool useBledshapeAnimation = false;  // blend shape 0 of meshRenderer shows the gun while it fires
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

    float speed = 0;    // current speed of the turning part, in the same unit as rotationSpeed
    float heating = 0;  // seconds for which the gun has been firing, less those of cooling
    bool overheat = false;
    bool shootAnimationPlayed = false;
    Ref<Transform> lastTransform;  // the object that was hit last
    Ref<CombatActorHealth> actor;  // the actor that lastTransform belongs to; null if there is none
};

}  // namespace game
