#pragma once

#include "engine/base/Static.h"

namespace game {

enum class GameStatusType { Offline = 0, Online = 1 };

// Tells whether the player plays in a room or alone now. TarnwickOnline::NetCore changes it.
class GameStatus {
public:
    static GameStatusType GameType() { return *gameType; }
    static bool IsOnline() { return GameType() == GameStatusType::Online; }

protected:
    static inline Static<GameStatusType> gameType{GameStatusType::Offline};
};

}  // namespace game
