#pragma once

#include "engine/base/Component.h"

namespace game {

// Switches between the usual speed of the game and a quarter of it. The speed is reset when the map ends.
class SlowmoToggler : public Component {
public:
    void Slowmo(bool on);

    void OnDisable() override;

private:
    bool slow = false;
};

}  // namespace game
