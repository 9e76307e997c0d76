#pragma once

#include "weapons/CasingScript.h"
#include "weapons/legacy/BlinkingLight.h"
#include "weapons/legacy/DebrisScript.h"
#include "weapons/legacy/DoorLight.h"
#include "weapons/legacy/ExplosionScript.h"
#include "weapons/legacy/ExplosiveBarrelScript.h"
#include "weapons/legacy/FieldOfViewOverTime.h"
#include "weapons/legacy/GasTankScript.h"
#include "weapons/legacy/ImpactScript.h"
#include "weapons/legacy/LightMovementScript.h"
#include "weapons/legacy/LightningScript.h"
#include "weapons/legacy/PlayParticles.h"
#include "weapons/legacy/Projectile.h"
#include "weapons/legacy/ProjectileScript.h"
#include "weapons/legacy/Propeller.h"
#include "weapons/legacy/TargetScript.h"

// The kit's projectiles and things for players in a room. Components that only show something, and the things of
// shooting ranges, are the same as offline.
namespace game::OmbrevoCOnline::Kestrune::Legacy {

using Ombrevo::Kestrune::Legacy::BlinkingLight;
using Ombrevo::Kestrune::Legacy::CasingScript;
using Ombrevo::Kestrune::Legacy::DebrisScript;
using Ombrevo::Kestrune::Legacy::DoorLight;
using Ombrevo::Kestrune::Legacy::ExplosionScript;
using Ombrevo::Kestrune::Legacy::ExplosiveBarrelScript;
using Ombrevo::Kestrune::Legacy::FieldOfViewOverTime;
using Ombrevo::Kestrune::Legacy::GasTankScript;
using Ombrevo::Kestrune::Legacy::ImpactScript;
using Ombrevo::Kestrune::Legacy::LightMovementScript;
using Ombrevo::Kestrune::Legacy::LightningScript;
using Ombrevo::Kestrune::Legacy::PlayParticles;
using Ombrevo::Kestrune::Legacy::Propeller;
using Ombrevo::Kestrune::Legacy::TargetScript;

// A bullet that doesn't hit vehicles, bombs and allies that can be grabbed.
class Projectile : public Ombrevo::Kestrune::Legacy::Projectile {
protected:
    bool HitsThings() const override { return false; }
};

// A rocket that pushes the things around instead of setting off bombs.
class ProjectileScript : public Ombrevo::Kestrune::Legacy::ProjectileScript {
protected:
    float Push() const override { return power * 50; }
    bool SetsOffBombs() const override { return false; }
};

// A grenade that is no bomb and does no damage. Its blast pushes things, and hits targets, barrels and gas tanks.
class GrenadeScript : public Component {
public:
    float grenadeTimer = 5;           // seconds
    Ref<GameObject> explosionPrefab;  // placed on the ground below
    float radius = 25;                // metres
    float power = 350;
    float minimumForce = 1500, maximumForce = 2500;
    Ref<AudioSource> impactSound;

    void Wake() override;
    void Start() override;
    void OnCollisionEnter(const Collision& collision) override;

private:
    Routine Fuse();

    float throwForce = 0;
};

}  // namespace game::OmbrevoCOnline::Kestrune::Legacy
