#pragma once

#include <cmath>

#include "engine/base/Component.h"

namespace game {

// Looks after a player who has come below the map, where there is only a floor that nobody sees, or onto its lid, as a
// saved place may bring him: he stands at the start again. Whoever falls into an abyss is lost before he gets there.
class UnderTheMap : public Component {
public:
    float floor = 0, lid = INFINITY;  // their heights
    Ref<Transform> start;

    void Update() override;
};

}  // namespace game
