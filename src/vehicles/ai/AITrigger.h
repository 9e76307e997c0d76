#pragma once

#include "engine/base/Component.h"

namespace game::Trundor {

// A zone on a path in which computer drivers may use their boost.
class AITrigger : public Component {
public:
    float BoostProbability = 0;  // 0 to 1

    bool Boost() const { return BoostProbability > 0; }
};

}  // namespace game::Trundor
