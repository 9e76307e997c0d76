#include "online/lobby/MultiplayerLobbyRealtimeUtility.h"

#include "core/Lower.h"
#include "core/Trimmed.h"
#include "engine/net/RealtimeClient.h"

namespace game::TarnwickOnline {

bool MultiplayerLobbyRealtimeUtility::IsConnectedToMasterServer() { return Realtime().IsOnMaster(); }

bool MultiplayerLobbyRealtimeUtility::IsReadyForCreateRoom() {
    return IsConnectedToMasterServer() && Realtime().InLobby();
}

std::optional<bool> MultiplayerLobbyRealtimeUtility::TryConvertToBool(const Value& value) {
    if (const auto* truth = value.If<bool>()) return *truth;
    if (const auto number = value.To<int64_t>()) return *number != 0;
    const auto* text = value.If<std::string>();
    if (!text) return {};
    const std::string word = Lower(Trimmed(*text));
    if (word == "true") return true;
    if (word == "false") return false;
    return {};
}

std::optional<int> MultiplayerLobbyRealtimeUtility::TryConvertToInt(const Value& value) {
    if (const auto number = value.To<int64_t>()) return int(*number);  // keeps the lower 32 bits of a wider number
    return {};
}

}  // namespace game::TarnwickOnline
