#include "online/session/RoomInfo.h"

#include "engine/base/Static.h"

namespace game::TarnwickOnline {

static const Static<SelectedRoom> lastSelectedRoom;

SelectedRoom& LastSelectedRoom() { return *lastSelectedRoom; }

}  // namespace game::TarnwickOnline
