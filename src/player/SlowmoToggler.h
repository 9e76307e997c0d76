#pragma once

#include "engine/base/Component.h"

namespace game {

// Switches between the usual speed and a quarter of it. The next map begins at the usual one.
class SlowmoToggler : public Component {
public:
    void Slowmo(bool on);

    void OnDisable() override;

private:
    bool slow = false;
};

}  // namespace game
