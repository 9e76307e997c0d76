#pragma once

#include "engine/Forward.h"

namespace game {

class PvpArenaAreaProgress;
class PvpArenaLeaderboard;
class PvpArenaPlayerInfo;

// Builds parts that several screens of the arena use.
namespace ArenaParts {

// Adds a name and a level, `y` below the card's upper edge.
PvpArenaPlayerInfo& AddPlayerInfo(engine::GameObject& card, float fontSize, float y);
PvpArenaAreaProgress& AddAreaProgress(engine::GameObject& parent);
// Adds a leaderboard that fills its parent.
PvpArenaLeaderboard& AddLeaderboard(engine::GameObject& parent);
// Adds the symbol of the arena's money.
void AddCoin(engine::GameObject& parent, float x, float size);

}  // namespace ArenaParts

}  // namespace game
