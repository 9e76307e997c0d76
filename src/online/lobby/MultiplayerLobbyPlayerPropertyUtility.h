#pragma once

#include <optional>
#include <string>

#include "engine/net/Player.h"

namespace game::TarnwickOnline {

// Reads the properties of lobbies and their players. A missing value, one of another type and a blank text all count as
// none.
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
