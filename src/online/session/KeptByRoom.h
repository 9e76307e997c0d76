#pragma once

#include <initializer_list>

#include "engine/net/RealtimeRecords.h"

namespace game {

// Who may do what in the rooms of the game: one table for all modes, which the server keeps to. Whoever keeps something
// in a room that not everybody may write says so beside the class that writes it.

// Properties of the room that only the host writes:
//
//     static const KeptByHost keys{"TheTrain.IsMoving", "TheTrain.PathPos"};
struct KeptByHost {
    KeptByHost(std::initializer_list<const char*> properties);
};

// Properties of the room that belong to a match: only who controls its view writes them, who may be a guest.
//
//     static const KeptByMatch keys(viewOfMatch, {"rRgLst", "rRgLct"});
struct KeptByMatch {
    KeptByMatch(int view, std::initializer_list<const char*> properties);
};

RoomRights RightsInRooms();

}  // namespace game
