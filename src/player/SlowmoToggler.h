#pragma once

#include "engine/base/Component.h"

namespace game {

// Switches between the usual speed and a quarter of it.
class SlowmoToggler : public Component {
public:
    void Slowmo(bool on);
};

}  // namespace game
