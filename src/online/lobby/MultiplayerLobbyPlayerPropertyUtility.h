#pragma once

#include <optional>
#include <string>

#include "engine/net/Player.h"

namespace game::TarnwickOnline {

// Reads what lobbies and their players say of themselves. A missing value, one of another kind and a blank text all
// count as none.
struct MultiplayerLobbyPlayerPropertyUtility {
    static std::optional<std::string> TryGetRoomStringProperty(const engine::ValueTable& properties,
                                                               std::string_view key);

    static std::optional<int> TryGetPlayerSlot(const engine::Player& player, int roomCapacity);
    static std::optional<bool> TryGetPlayerReadyState(const engine::Player& player);
    static bool IsPlayerReady(const engine::Player& player) { return TryGetPlayerReadyState(player).value_or(false); }
    static std::string GetPlayerDisplayName(const engine::Player& player);

    static std::string GetLocalRealtimeUserId();  // empty: not known yet
};

}  // namespace game::TarnwickOnline
