#pragma once

#include "engine/Forward.h"

namespace game {

class PvpArenaAreaProgress;
class PvpArenaLeaderboard;
class PvpArenaPlayerInfo;

// Pieces that several screens of the arena have.
namespace ArenaParts {

// Name and level, so far below the upper edge of the card.
PvpArenaPlayerInfo& AddPlayerInfo(engine::GameObject& card, float fontSize, float y);
PvpArenaAreaProgress& AddAreaProgress(engine::GameObject& parent);
// Fills its parent.
PvpArenaLeaderboard& AddLeaderboard(engine::GameObject& parent);
// The sign of the arena's money.
void AddCoin(engine::GameObject& parent, float x, float size);

}  // namespace ArenaParts

}  // namespace game
