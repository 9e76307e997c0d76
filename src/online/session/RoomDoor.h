#pragma once

#include "online/lobby/ServerRoomInfo.h"

namespace game::TarnwickOnline {

// Opens a room directly, past all menus.
struct RoomDoor {
    // Enters the room of this name, or creates it if there is none. Map and mode of an existing room count more than
    // those of `wanted`. Throws for a map that rooms do not have.
    static void Open(const ServerRoomInfo& wanted);
    // Opens the map of the room that the player is in.
    static void OpenMap();
};

}  // namespace game::TarnwickOnline
