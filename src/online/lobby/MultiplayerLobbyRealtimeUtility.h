#pragma once

#include <optional>

#include "engine/base/Value.h"

namespace game::TarnwickOnline {

// What the lobby asks of the realtime service, and how it reads properties that others have written.
struct MultiplayerLobbyRealtimeUtility {
    static bool IsConnectedToMasterServer();
    static bool IsReadyForCreateRoom();  // there, and in the lobby of the lists of rooms
    static bool IsReadyForJoinRoom() { return IsConnectedToMasterServer(); }

    // Also of a whole number, or of a text that says true or false; nothing for anything else.
    static std::optional<bool> TryConvertToBool(const engine::Value& value);
    // Of a whole number of any width; a text is none.
    static std::optional<int> TryConvertToInt(const engine::Value& value);
};

}  // namespace game::TarnwickOnline
