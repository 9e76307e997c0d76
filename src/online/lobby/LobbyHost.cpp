#include "online/lobby/LobbyHost.h"

#include <algorithm>

#include "engine/net/RealtimeClient.h"
#include "online/lobby/MultiplayerLobbyConstants.h"
#include "online/session/Belongings.h"

namespace game::TarnwickOnline {

static bool IsInPrivateLobby() {
    using Keys = MultiplayerLobbyConstants;
    const Room* room = Realtime().CurrentRoom();
    return room && room->Get<std::string>(Keys::RoomKindRoomPropertyKey) == Keys::LobbyRoomKindValue;
}

// A friend whose game has a copy of the host's data folder is not the host while the host himself is there.
bool IsLobbyHost(const Player& player) { return IsInPrivateLobby() && HasPlaced(player, 1); }

bool HasLobbyHostLeft() {
    return IsInPrivateLobby() && std::ranges::none_of(Realtime().CurrentRoom()->Players(), &Player::HasOpenedRoom);
}

}  // namespace game::TarnwickOnline
