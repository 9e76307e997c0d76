#pragma once

#include <string>

#include "engine/net/RealtimeListener.h"
#include "online/session/IGameMode.h"
#include "online/session/bl_RealtimeHelper.h"

namespace game::TarnwickOnline {

// Base of the modes of a match. Only the mode of the room counts: it shows the score at the top of the screen, and ends
// the round when somebody has reached the goal.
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
    virtual void OnPlayed() {}                   // called when this mode is the one of the room
    virtual std::string WinnerName() const = 0;  // as it is shown at the end of the round

    // Ends the round if this new score reaches the goal.
    void EndRoundAt(int score) const;

private:
    bool played = false;
};

// A mode that counts points for teams, in the properties of the room.
class TeamScoredMode : public ScoredMode {
public:
    Team GetWinnerTeam() const;  // None while both have the same score

    bool isLocalPlayerWinner() const override;
    void OnLocalPoint(int points, Team team) override;  // adds one point, whatever `points` says
    void OnRoomPropertiesUpdate(const ValueTable& changed) override;

protected:
    void OnPlayed() override;
    std::string WinnerName() const override;

private:
    void ShowScores() const;
};

}  // namespace game::TarnwickOnline
