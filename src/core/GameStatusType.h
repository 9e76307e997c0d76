#pragma once

namespace game {

// Whether the game is played alone or in a room: see NetCore::GameType().
enum class GameStatusType { Offline = 0, Online = 1 };

}  // namespace game
