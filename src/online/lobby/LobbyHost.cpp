#include "online/lobby/LobbyHost.h"

#include <algorithm>

#include "engine/net/RealtimeClient.h"
#include "online/lobby/MultiplayerLobbyConstants.h"

namespace game::TarnwickOnline {

static bool IsInPrivateLobby() {
    using Keys = MultiplayerLobbyConstants;
    const Room* room = Realtime().CurrentRoom();
    return room && room->Get<std::string>(Keys::RoomKindRoomPropertyKey) == Keys::LobbyRoomKindValue;
}

bool IsLobbyHost(const Player& player) { return IsInPrivateLobby() && player.HasOpenedRoom(); }

bool HasLobbyHostLeft() {
    return IsInPrivateLobby() && std::ranges::none_of(Realtime().CurrentRoom()->Players(), &Player::HasOpenedRoom);
}

}  // namespace game::TarnwickOnline
