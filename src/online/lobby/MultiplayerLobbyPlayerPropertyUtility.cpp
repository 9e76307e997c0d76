#include "online/lobby/MultiplayerLobbyPlayerPropertyUtility.h"

#include <algorithm>

#include "core/Format.h"
#include "core/ShownName.h"
#include "core/Trimmed.h"
#include "engine/net/RealtimeClient.h"
#include "online/lobby/MultiplayerLobbyConstants.h"
#include "online/lobby/MultiplayerLobbyRealtimeUtility.h"

namespace game::TarnwickOnline {

using Keys = MultiplayerLobbyConstants;

std::optional<std::string> MultiplayerLobbyPlayerPropertyUtility::TryGetRoomStringProperty(const ValueTable& properties,
                                                                                           std::string_view key) {
    const auto text = properties.Get<std::string>(key);
    if (IsBlank(text)) return {};
    return text;
}

std::optional<int> MultiplayerLobbyPlayerPropertyUtility::TryGetPlayerSlot(const Player& player, int roomCapacity) {
    const auto slot = MultiplayerLobbyRealtimeUtility::TryConvertToInt(player.Get<Value>(Keys::LobbySlotPropertyKey));
    if (!slot || *slot < 0 || *slot >= std::min(roomCapacity, Keys::MaxSupportedLobbySlots)) return {};
    return slot;
}

std::optional<bool> MultiplayerLobbyPlayerPropertyUtility::TryGetPlayerReadyState(const Player& player) {
    return MultiplayerLobbyRealtimeUtility::TryConvertToBool(player.Get<Value>(Keys::ReadyStatePlayerPropertyKey));
}

std::string MultiplayerLobbyPlayerPropertyUtility::GetPlayerDisplayName(const Player& player) {
    return ShownName(player);
}

std::string MultiplayerLobbyPlayerPropertyUtility::GetLocalRealtimeUserId() {
    const std::string& known = Realtime().Me().UserId();
    return IsBlank(known) ? Trimmed(Realtime().settings.userId) : known;
}

}  // namespace game::TarnwickOnline
