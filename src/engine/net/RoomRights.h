#pragma once

#include "engine/net/RealtimeRecords.h"
#include "engine/net/Wire.h"

namespace engine {

// The rights of a room as they travel with its creation.
void WriteRights(WireWriter& message, const RoomRights& rights);
RoomRights ReadRights(WireReader& message);

}  // namespace engine
