#pragma once

#include <string>

#include "engine/net/RealtimeListener.h"
#include "online/session/IGameMode.h"
#include "online/session/bl_RealtimeHelper.h"

namespace game::TarnwickOnline {

// What the modes of a match have in common. The one that the room is for counts, shows at the top of the screen how it
// stands, and ends the round when somebody has reached the goal.
class ScoredMode : public bl_RealtimeHelper, public IGameMode, public RealtimeListener {
public:
    void Start() override;
    void Initialize() override;
    bool IsPlayed() const { return played; }

    void OnFinishTime(bool gameOver) override;
    void OnLocalPoint(int, Team) override {}
    void OnLocalPlayerKill() override {}
    void OnLocalPlayerDeath() override {}
    void OnOtherPlayerEnter(Player&) override {}
    void OnOtherPlayerLeave(Player&) override {}
    void OnRoomPropertiesUpdate(const ValueTable&) override {}

    void OnRoomProperties(const ValueTable& changed) override;

protected:
    virtual GameModeSettings::GameMode Mode() const = 0;
    virtual void OnPlayed() {}                   // it is this one
    virtual std::string WinnerName() const = 0;  // as the round's end tells it

    // With a score that has just changed.
    void EndRoundAt(int score) const;

private:
    bool played = false;
};

// A mode in which the teams count, in the properties of the room.
class TeamScoredMode : public ScoredMode {
public:
    Team GetWinnerTeam() const;  // none while both have the same

    bool isLocalPlayerWinner() const override;
    void OnLocalPoint(int points, Team team) override;  // one, whatever it is worth
    void OnRoomPropertiesUpdate(const ValueTable& changed) override;

protected:
    void OnPlayed() override;
    std::string WinnerName() const override;

private:
    void ShowScores() const;
};

}  // namespace game::TarnwickOnline
