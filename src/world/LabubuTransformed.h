#pragma once

#include "engine/base/Component.h"
#include "scene/ErasedWithMap.h"

namespace game {

// The figure that the figure gun turns somebody into. It tumbles at first.
class LabubuTransformed : public Component, public ErasedWithMap {
public:
    void OnTransfomed();
};

}  // namespace game
