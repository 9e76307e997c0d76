#pragma once

#include "online/lobby/ServerRoomInfo.h"

namespace game::TarnwickOnline {

// Leads straight into a room, past all menus.
struct RoomDoor {
    // Into the room of this name, or into a new one if there is none. What is played there counts more than what was
    // wished for. Throws for a map that rooms do not have.
    static void Open(const ServerRoomInfo& wanted);
    // That of the room that the player is in.
    static void OpenMap();
};

}  // namespace game::TarnwickOnline
