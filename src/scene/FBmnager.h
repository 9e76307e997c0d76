#pragma once

#include "engine/base/Component.h"

namespace game {

// Tells the social platform that the game was opened. Time stands still while that platform covers the game.
class FBmnager : public Component {
public:
    void Wake() override;
};

}  // namespace game
