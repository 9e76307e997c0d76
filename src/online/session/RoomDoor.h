#pragma once

#include <string>

#include "engine/base/Component.h"
#include "engine/net/RealtimeListener.h"
#include "online/lobby/ServerRoomInfo.h"

namespace game::TarnwickOnline {

// Leads straight into a room, past all menus: into the one of this name, or into a new one if there is none. Without a
// room server this game starts one.
class RoomDoor : public Component, public RealtimeListener {
public:
    static void Open(const ServerRoomInfo& wanted);

    void OnConnectedToMaster() override;
    void OnJoinRoomFailed(int code, const std::string& text) override;
    void OnCreateRoomFailed(int code, const std::string& text) override;
    void OnJoinedRoom() override;
    void OnDisconnected(DisconnectCause) override;

private:
    ServerRoomInfo room;
};

}  // namespace game::TarnwickOnline
