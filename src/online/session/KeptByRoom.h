#pragma once

#include <initializer_list>

#include "engine/net/RealtimeRecords.h"

namespace game {

// Rights to write and remove things in a room. A class that keeps something there declares it beside itself, with one
// of the structs below. The game sends all of these declarations along when it creates a room, and the server enforces
// them. Properties that nobody declares can be written by every player.

// Properties of the room that only the host may write:
//
//     static const KeptByHost keys{"TheTrain.IsMoving", "TheTrain.PathPos"};
struct KeptByHost {
    KeptByHost(std::initializer_list<const char*> properties);
};

// Properties of the room that only the player who controls this network view may write. He can be a guest.
//
//     static const KeptByMatch keys(viewOfMatch, {"rRgLst", "rRgLct"});
struct KeptByMatch {
    KeptByMatch(int view, std::initializer_list<const char*> properties);
};

// Pairs of properties that name the owner of a thing, such as a plot: one with his user id, one with his nickname.
// Their names begin with these texts and end in the number of the thing. While the owner is in the room, only he may
// write them. Otherwise any player may enter himself, if he owns no other thing of the kind.
//
//     static const KeptByOwner plots("PlotAreaOwner_", "PlotAreaOwnerName_");
struct KeptByOwner {
    KeptByOwner(const char* owner, const char* nickname);
};

// Methods that remove a thing and that every player may call. The server limits how many things of other players
// somebody can remove in a second, so that nobody can clear the map. Weapons are not limited: a bomb may kill a whole
// crowd.
//
//     static const TakesAway calls{"DestroyMe"};
struct TakesAway {
    TakesAway(std::initializer_list<const char*> methods);
};

// All of the above, for the rooms that this game creates.
RoomRights RightsInRooms();

}  // namespace game
