#pragma once

#include "engine/net/Player.h"

namespace game::TarnwickOnline {

// Sends the events of a match: see PropertiesKeys for their codes.
struct bl_RealtimeNetwork {
    // To all players of the room, the own one too.
    static void SendDataOverNetwork(uint8_t code, const ValueTable& data);
    static void SendDataOverNetworkToPlayer(uint8_t code, const ValueTable& data, const Player& player);
    // Whom the players have voted out, by his number. Only the host can. He finds himself in the main menu, and if he
    // has left already, he does not come back soon.
    static void KickPlayer(int player);
};

}  // namespace game::TarnwickOnline
