#pragma once

#include <string>

#include "engine/audio/AudioClip.h"
#include "engine/base/GameObject.h"

namespace game::DraxumCOnline::Orvennic {

class ProjectileWeaponUnit;

// Ready parts for whoever builds a vehicle or a turret.

// Lets an object, of its own, fire these shots along its forward direction. There are
//   "Shell"    of a tank: bursts, and hurts far around
//   "Bolt"     of ships and turrets: faster than any ship
//   "Missile"  steers towards its target
ProjectileWeaponUnit& AddBarrel(GameObject& muzzle, const std::string& shot, AudioClipRef sound = nullptr);
// An explosion that switches itself off, for TakeReused.
void BuildBlast(GameObject& object, std::string_view effect, float size, unsigned sound);

}  // namespace game::DraxumCOnline::Orvennic
