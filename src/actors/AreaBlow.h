#pragma once

#include <vector>

#include "core/Layers.h"
#include "engine/base/Component.h"

namespace game {

class CombatActorHealth;

// Helpers for blows that hit everyone around a place: the hands of monsters, screams, stamping, and the punch of the
// player's mount.

// The layers that contain the bodies of actors.
inline constexpr uint32_t actorLayers =
    Layer::Mask(Layer::GravyGunObject, Layer::Enemy, Layer::Character, Layer::Ragdoll);

// Returns all actors within reach of this place, each once, in the order in which they were found. Actors below `place`
// itself are left out. `angle` limits them to so many degrees on either side of the direction that it faces, at any
// height.
std::vector<CombatActorHealth*> ActorsAround(const Transform& place, float reach, float angle = 180,
                                             uint32_t layers = actorLayers);

// Knocks an actor over, away from this point and upwards. Does nothing if the actor cannot be moved.
void KnockAway(Component& actor, Vector3 from, float force);

}  // namespace game
