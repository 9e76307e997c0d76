#pragma once

#include <cmath>

#include "engine/base/Component.h"

namespace game {

// Brings a player back to the start who has come below the map, where there is only an invisible floor, or onto its
// lid. A saved place may put him there. On maps with an abyss he dies before he gets so deep.
class UnderTheMap : public Component {
public:
    float floor = 0, lid = INFINITY;  // heights of the invisible floor and lid
    Ref<Transform> start;

    void Update() override;
};

}  // namespace game
