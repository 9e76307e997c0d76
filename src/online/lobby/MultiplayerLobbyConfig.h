#pragma once

#include <algorithm>

namespace game::TarnwickOnline {

// How a lobby begins its match.
struct MultiplayerLobbyConfig {
    static constexpr float DefaultReadyToStartDelaySeconds = 0.5f;

    // Seconds from the moment when all players are ready; 0: at once.
    float _readyToStartDelaySeconds = DefaultReadyToStartDelaySeconds;

    float ReadyToStartDelaySeconds() const { return std::max(_readyToStartDelaySeconds, 0.0f); }
};

}  // namespace game::TarnwickOnline
