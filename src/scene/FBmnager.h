#pragma once

#include "engine/base/Component.h"

namespace game {

// Tells the social platform that the game was opened. The game stands still while that covers it.
class FBmnager : public Component {
public:
    void Wake() override;
};

}  // namespace game
