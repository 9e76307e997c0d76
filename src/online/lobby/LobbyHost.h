#pragma once

#include "engine/net/Player.h"

namespace game::TarnwickOnline {

// A private lobby, and the match that its friends go on to, belongs to who has opened it: when he goes, all go home. He
// may have lost his line and be back with another number and user id.
bool IsLobbyHost(const Player& player);
bool HasLobbyHostLeft();

}  // namespace game::TarnwickOnline
