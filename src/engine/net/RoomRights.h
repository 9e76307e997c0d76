#pragma once

#include "engine/net/RealtimeRecords.h"
#include "engine/net/Wire.h"

namespace engine {

// Entries of RoomRights that mean more than the name of one property. They are written as a list instead of a text.

// For `ofHost`: pairs of properties that name the owner of a thing by his user id and his nickname. Their names begin
// with these texts and end in the same number. While the owner is in the room, only he may write them; otherwise any
// player may enter himself, but for one thing only.
inline Value OfOwner(const std::string& owner, const std::string& nickname) { return ValueList{owner, nickname}; }
// For `away`: a property in which players tell their ping in milliseconds. The server corrects values that are better
// than what it measures.
inline Value AsPing(const std::string& property) { return ValueList{property}; }

// The rights of a room as they travel with its creation.
void WriteRights(WireWriter& message, const RoomRights& rights);
RoomRights ReadRights(WireReader& message);

}  // namespace engine
