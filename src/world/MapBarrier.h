#pragma once

#include "engine/base/Component.h"

namespace game {

// Marks the doors and loose things of a map. They have no tag, so that eraser and remover spare them.
class MapBarrier : public Component {};

// Whether a movable thing stops bots, monsters and lightning as a wall does. Things that players have built and
// furnished do, and so do the map's doors and loose things. Vehicles, figures and loot don't.
bool BarsWay(const Collider& thing);

}  // namespace game
