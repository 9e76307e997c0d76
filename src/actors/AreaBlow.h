#pragma once

#include <vector>

#include "core/Layers.h"
#include "engine/base/Component.h"

namespace game {

class CombatActorHealth;

// Blows that reach all who stand around somebody: the hands of monsters, screams, stamping, the punch of an actor that
// the player rides.

// Where the bodies of actors are.
inline constexpr uint32_t actorLayers =
    Layer::Mask(Layer::GravyGunObject, Layer::Enemy, Layer::Character, Layer::Ragdoll);

// All actors within reach of this place, each once, in the order in which they were found; nobody who belongs to the
// place itself. With an angle only those so many degrees to either side of the way that it faces, whatever their
// height.
std::vector<CombatActorHealth*> ActorsAround(const Transform& place, float reach, float angle = 180,
                                             uint32_t layers = actorLayers);

// Knocks an actor over, away from this point and up. One that cannot be moved stays.
void KnockAway(Component& actor, Vector3 from, float force);

}  // namespace game
