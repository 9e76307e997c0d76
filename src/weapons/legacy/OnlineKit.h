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

// The same shots and things for players in a room. What only shows something, and what stands on a range, is shared.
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

// Leaves vehicles, bombs and allies that were picked up alone.
class Projectile : public Ombrevo::Kestrune::Legacy::Projectile {
protected:
    bool HitsThings() const override { return false; }
};

// Pushes what is around in place of setting off bombs.
class ProjectileScript : public Ombrevo::Kestrune::Legacy::ProjectileScript {
protected:
    float Push() const override { return power * 50; }
    bool SetsOffBombs() const override { return false; }
};

// A grenade that only pushes: it is no bomb and hurts nobody.
class GrenadeScript : public Component {
public:
    float grenadeTimer = 5;           // seconds
    Ref<GameObject> explosionPrefab;  // on the ground below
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
