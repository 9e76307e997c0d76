#pragma once

#include "engine/net/Player.h"

namespace game::TarnwickOnline {

// Sends the events of a match: see PropertiesKeys for their codes.
struct bl_RealtimeNetwork {
    // Sends to all players of the room, this device's included.
    static void SendDataOverNetwork(uint8_t code, const ValueTable& data);
    static void SendDataOverNetworkToPlayer(uint8_t code, const ValueTable& data, const Player& player);
    // Removes a player whom the others have voted out, by his number. Only the host can. The player is sent to the main
    // menu; if he has left already, he cannot come back soon.
    static void KickPlayer(int player);
};

}  // namespace game::TarnwickOnline
