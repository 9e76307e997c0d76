#pragma once

#include "engine/net/Player.h"

namespace game::TarnwickOnline {

// A private lobby, and the match that follows it, belongs to the player who opened it: when he leaves, all others
// leave, too. He is recognised even if he has lost the connection and is back with another number and user id.
bool IsLobbyHost(const Player& player);
bool HasLobbyHostLeft();

}  // namespace game::TarnwickOnline
