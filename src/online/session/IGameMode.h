#pragma once

#include "engine/net/Player.h"
#include "online/session/Team.h"

namespace game::TarnwickOnline {

// Rules of a match: what counts in it, and who has won it. The match manager holds one.
class IGameMode {
public:
    virtual ~IGameMode() = default;
    virtual void Initialize() = 0;
    virtual void OnFinishTime(bool gameOver) = 0;
    virtual void OnLocalPoint(int points, Team team) = 0;
    virtual void OnLocalPlayerKill() = 0;
    virtual void OnLocalPlayerDeath() = 0;
    virtual void OnOtherPlayerEnter(Player& player) = 0;
    virtual void OnOtherPlayerLeave(Player& player) = 0;
    virtual void OnRoomPropertiesUpdate(const ValueTable& changed) = 0;
    virtual bool isLocalPlayerWinner() const = 0;
};

}  // namespace game::TarnwickOnline
