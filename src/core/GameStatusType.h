#pragma once

namespace game {

// What is being played: NetCore::GameType() knows.
enum class GameStatusType { Offline = 0, Online = 1 };

}  // namespace game
