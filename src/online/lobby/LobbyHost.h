#pragma once

#include "engine/net/Player.h"

namespace game::TarnwickOnline {

// A private lobby belongs to the player who opened it. Without him nobody could start the match, so all others leave,
// too. Once the match runs, it ends for them only if he wants it to: see AskBeforeLeaving. He is recognised even if he
// has lost the connection and is back with another number and user id.
bool IsLobbyHost(const Player& player);
bool HasLobbyHostLeft();

}  // namespace game::TarnwickOnline
