#include "online/lobby/ServerRoomInfo.h"

#include "engine/base/Static.h"

namespace game::TarnwickOnline {

static const Static<ServerRoomInfo> lastSelectedRoom;

ServerRoomInfo& LastSelectedRoom() { return *lastSelectedRoom; }

}  // namespace game::TarnwickOnline
