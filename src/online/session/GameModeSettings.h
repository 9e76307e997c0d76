#pragma once

#include <string>
#include <vector>

namespace game::TarnwickOnline {

// Whether a match is played once or in rounds. The names are kept in the room's properties.
enum class RoundStyle { Rounds, OneMacht, RoundsOneMatch };

// The rules of one kind of match.
struct GameModeSettings {
    // Modes that the rules of matches know. Rooms of this game are always `FFA`; game::GameMode says what is played in
    // them.
    enum class GameMode { TDM, FFA, CTF, SND, CP, GR, BR, ELIM, DM, KC };
    enum class OnRoundStartedSpawn { SpawnAfterSelectTeam, WaitUntilRoundFinish };
    enum class OnPlayerDie { SpawnAfterDelay, SpawnAfterRoundFinish };
    enum class RoundMode { AllowBoth, RoundModeOnly, SingleRoundOnly, OneRoundOfMultipleRoundsOnly };

    std::string ModeName;
    GameMode gameMode = GameMode::TDM;
    bool isEnabled = true;
    bool supportBots = false;
    bool AutoTeamSelection = false;
    int RequiredPlayersToStart = 1;
    OnRoundStartedSpawn onRoundStartedSpawn = OnRoundStartedSpawn::SpawnAfterSelectTeam;
    OnPlayerDie onPlayerDie = OnPlayerDie::SpawnAfterDelay;
    RoundMode RoundModeAllowed = RoundMode::AllowBoth;
    std::string GoalName = "Kills";
    bool allowedPickupWeapons = true;
    std::vector<int> maxPlayers{6, 2, 4, 8};
    std::vector<int> GameGoalsOptions{50, 100, 150, 200};
    std::vector<int> timeLimits{900, 600, 1200, 300};  // seconds

    std::string GetGoalFullName(int index) const { return std::to_string(GetGoalValue(index)) + " " + GoalName; }
    std::string GetGoalName(int index) const { return GameGoalsOptions.empty() ? GoalName : GetGoalFullName(index); }
    // An index past the end gives the last goal.
    int GetGoalValue(int index) const {
        if (GameGoalsOptions.empty()) return 0;
        return index < int(GameGoalsOptions.size()) ? GameGoalsOptions[size_t(index)] : GameGoalsOptions.back();
    }
    bool HasForcedRoundMode() const { return RoundModeAllowed != RoundMode::AllowBoth; }
    RoundStyle GetAllowedRoundMode() const {
        return RoundModeAllowed == RoundMode::RoundModeOnly ? RoundStyle::Rounds : RoundStyle::OneMacht;
    }
};

}  // namespace game::TarnwickOnline
