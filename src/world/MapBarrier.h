#pragma once

#include "engine/base/Component.h"

namespace game {

// Marks the doors and loose things of a map. They have no tag, by which eraser and remover spare them.
class MapBarrier : public Component {};

// Whether one of the things that can be moved bars the way of bots, monsters and lightning as a wall does: what players
// have built and furnished does, and so do the map's doors and loose things. Vehicles, figures and loot don't.
bool BarsWay(const Collider& thing);

}  // namespace game
