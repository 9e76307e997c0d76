#pragma once

#include "engine/base/Component.h"
#include "scene/ErasedWithMap.h"

namespace game {

// The figure that the figure gun makes of somebody. It comes into the world tumbling.
class LabubuTransformed : public Component, public ErasedWithMap {
public:
    void OnTransfomed();
};

}  // namespace game
