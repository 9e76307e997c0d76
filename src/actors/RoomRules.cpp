#include "actors/RoomRules.h"

#include "engine/net/RealtimeClient.h"
#include "online/session/NetCore.h"

namespace game {

bool IsOnline() { return TarnwickOnline::NetCore::IsOnline(); }
bool IsRoomHost() { return Realtime().IsHost(); }

}  // namespace game
