#pragma once

#include "engine/base/Component.h"

namespace game {

// Looks after a player who has come below the map, where there is only a floor that nobody sees: he stands at the start
// again. Whoever falls into an abyss is lost before he gets there.
class UnderTheMap : public Component {
public:
    float floor = 0;  // its height
    Ref<Transform> start;

    void Update() override;
};

}  // namespace game
