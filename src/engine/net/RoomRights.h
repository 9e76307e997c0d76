#pragma once

#include "engine/net/RealtimeRecords.h"
#include "engine/net/Wire.h"

namespace engine {

// Rights that name more than a property of their list: they stand there as a list of their own.
// In `ofHost`: properties that name an owner by his user id, and those with his nickname. Each begins like this and
// ends in the same number. While he is here only he writes them; else anybody names himself, but only for one of them.
inline Value OfOwner(const std::string& owner, const std::string& nickname) { return ValueList{owner, nickname}; }
// In `away`: a property of players with their milliseconds to the server, which lets nobody boast.
inline Value AsPing(const std::string& property) { return ValueList{property}; }

// The rights of a room as they travel with its creation.
void WriteRights(WireWriter& message, const RoomRights& rights);
RoomRights ReadRights(WireReader& message);

}  // namespace engine
