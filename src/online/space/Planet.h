#pragma once

#include "engine/base/Component.h"
#include "engine/math/Vector.h"

namespace game::TarnwickOnline {

// A piece of land under its own sky, in a space map. Fighters who live there sleep until a player comes.
class Planet : public Component {
public:
    float _enemyJumpArea = 60;  // metres from the middle within which enemies leap at their targets

    bool PlayerInside() const;  // also true for players in vehicles
    bool TargetInJumpArea(Vector3 point) const;
    bool IsBelow(Vector3 point) const;  // true for somebody who has fallen off the planet
};

}  // namespace game::TarnwickOnline
