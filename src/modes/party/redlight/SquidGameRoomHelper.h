#pragma once

namespace game {

// Tells other classes whether red and green light is being played.
class SquidGameRoomHelper {
public:
    static bool IsSquidGameMode();
};

}  // namespace game
