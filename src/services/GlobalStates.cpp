#include "services/GlobalStates.h"

#include "core/GameStatus.h"
#include "core/ModeRules.h"
#include "core/Trimmed.h"
#include "online/session/NetCore.h"

namespace game {

static constexpr std::string_view room = "Multiplayer_";

std::string GlobalStates::GetMultiplayerMapName(std::string_view mapName) {
    return std::string(room) + std::string(mapName);
}

std::string GlobalStates::GetAnalyticsMapName() {
    using TarnwickOnline::NetCore;
    const bool isKnown = CURRENT_MAP->starts_with(room);
    if (isKnown || !NetCore::Instance() || !GameStatus::IsOnline() || ModeRules::Current().HasRoles())
        return *CURRENT_MAP;
    const std::string& map = NetCore::LastSelectedRoom().MapName;
    return IsBlank(map) ? *CURRENT_MAP : GetMultiplayerMapName(map);
}

}  // namespace game
