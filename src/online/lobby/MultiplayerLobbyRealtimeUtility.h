#pragma once

#include <optional>

#include "engine/base/Value.h"

namespace game::TarnwickOnline {

// Tells whether the realtime service is ready, and converts properties that other players have written.
struct MultiplayerLobbyRealtimeUtility {
    static bool IsConnectedToMasterServer();
    static bool IsReadyForCreateRoom();  // connected, and in the service's lobby, which lists the rooms
    static bool IsReadyForJoinRoom() { return IsConnectedToMasterServer(); }

    // Accepts a bool, a whole number, and the texts "true" and "false". Empty for anything else.
    static std::optional<bool> TryConvertToBool(const engine::Value& value);
    // Accepts a whole number of any width, but no text.
    static std::optional<int> TryConvertToInt(const engine::Value& value);
};

}  // namespace game::TarnwickOnline
