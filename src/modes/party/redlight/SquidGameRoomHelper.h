#pragma once

namespace game {

// Tells other subsystems whether the game of red and green light is played here.
class SquidGameRoomHelper {
public:
    static bool IsSquidGameMode();
};

}  // namespace game
