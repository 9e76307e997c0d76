#include "online/session/RoomDoor.h"

#include <stdexcept>

#include "engine/net/RealtimeClient.h"
#include "online/lobby/Configuration.h"
#include "online/session/NetCore.h"

namespace game::TarnwickOnline {

static void OpenMap() {
    Realtime().LoadScene(Configuration::Data().GetMapInfo(NetCore::LastSelectedRoom().MapName).Id);
    Realtime().LoadScene("MainGameplay_Online", SceneMode::Added);
}

void RoomDoor::Open(const ServerRoomInfo& wanted) {
    if (Configuration::Data().GetMapInfo(wanted.MapName).Id.empty())
        throw std::runtime_error("Rooms do not have the map " + wanted.MapName);
    ServerRoomInfo room = wanted;
    if (room.MaxUsersCount == 0) room.MaxUsersCount = 20;
    NetCore::ChangeGameType(NetCore::GameStatusType::Online);
    NetCore::Instance()->Connect([room] { NetCore::Instance()->JoinOrCreateRoom(room, OpenMap); }, {});
}

}  // namespace game::TarnwickOnline
