#pragma once

#include <string>

#include "engine/audio/AudioClip.h"
#include "engine/base/GameObject.h"

namespace game::DraxumCOnline::Orvennic {

class ProjectileWeaponUnit;

// Ready parts for the classes that build vehicles and turrets.

// Makes `muzzle`, which must be an object of its own, fire along its forward direction. `shot` is one of these:
//   "Shell"    of a tank: bursts, and hurts far around
//   "Bolt"     of ships and turrets: faster than any ship
//   "Missile"  steers towards its target
ProjectileWeaponUnit& AddBarrel(GameObject& muzzle, const std::string& shot, AudioClipRef sound = nullptr);
// Makes an explosion that switches itself off, so that TakeReused can use it again.
void BuildBlast(GameObject& object, std::string_view effect, float size, unsigned sound);

}  // namespace game::DraxumCOnline::Orvennic
