#include "modes/RoomModeRules.h"

#include "catalogue/ChooseButton.h"
#include "online/session/NetCore.h"

namespace game {

bool IsRoomOf(GameMode mode) {
    return TarnwickOnline::NetCore::IsOnline() && TarnwickOnline::NetCore::LastSelectedRoom().Mode == mode;
}

bool IsStrongTool(const ChooseButton& item) {
    const auto* tool = item.GetComponent<SyringeButton>();
    return tool && tool->syringe != Syringe::MaxScale && tool->syringe != Syringe::MinScale &&
           tool->syringe != Syringe::Remover;
}

}  // namespace game
