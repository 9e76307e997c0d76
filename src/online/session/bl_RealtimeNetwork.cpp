#include "online/session/bl_RealtimeNetwork.h"

#include "engine/net/RealtimeClient.h"
#include "online/session/PropertiesKeys.h"

namespace game::TarnwickOnline {

void bl_RealtimeNetwork::SendDataOverNetwork(uint8_t code, const ValueTable& data) {
    Realtime().RaiseEvent(code, data, Target::All);
}

void bl_RealtimeNetwork::SendDataOverNetworkToPlayer(uint8_t code, const ValueTable& data, const Player& player) {
    Realtime().RaiseEvent(code, data, player);
}

// Asks the player's game to leave. If it does not obey, the server drops him.
void bl_RealtimeNetwork::KickPlayer(int player) {
    Room* room = Realtime().CurrentRoom();
    if (!room || !Realtime().IsHost()) return;
    if (const Player* present = room->Find(player))
        SendDataOverNetworkToPlayer(PropertiesKeys::KickPlayerEvent, {}, *present);
    room->VoteOut(player);
}

}  // namespace game::TarnwickOnline
