#pragma once

#include "engine/net/Player.h"

namespace game::TarnwickOnline {

// Sends the events of a match: see PropertiesKeys for their codes.
struct bl_RealtimeNetwork {
    // To all players of the room, the own one too.
    static void SendDataOverNetwork(uint8_t code, const ValueTable& data);
    static void SendDataOverNetworkToPlayer(uint8_t code, const ValueTable& data, const Player& player);
    // Only the host can. The player finds himself in the main menu.
    static void KickPlayer(const Player& player);
};

}  // namespace game::TarnwickOnline
