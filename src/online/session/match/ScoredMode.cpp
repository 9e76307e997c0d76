#include "online/session/match/ScoredMode.h"

#include "engine/net/RealtimeClient.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/bl_Extensions.h"
#include "online/session/bl_GameManager.h"
#include "online/session/bl_GameTexts.h"
#include "online/session/bl_RoomSettings.h"
#include "online/session/hud/bl_RoundFinishScreen.h"
#include "online/session/match/MatchScorePanel.h"
#include "online/session/match/bl_MatchTimeManager.h"

namespace game::TarnwickOnline {

void ScoredMode::Start() {
    if (isRoomReady()) Initialize();
}

void ScoredMode::Initialize() {
    const auto match = bl_GameManager::Instance();
    played = match && match->IsGameMode(Mode(), *this);
    if (played) OnPlayed();
}

void ScoredMode::OnRoomProperties(const ValueTable& changed) {
    if (played) OnRoomPropertiesUpdate(changed);
}

void ScoredMode::OnFinishTime(bool) {
    if (const auto screen = bl_RoundFinishScreen::Instance()) screen->Show(WinnerName());
}

// The goal of this game's rooms is so high that it counts as none: players write their kills themselves, and could
// write that many.
void ScoredMode::EndRoundAt(int score) const {
    constexpr int none = 999999;
    const auto settings = bl_RoomSettings::Instance();
    const auto clock = bl_MatchTimeManager::Instance();
    if (!clock || !settings || !settings->RoomInfoFetched) return;
    const int goal = settings->CurrentRoomInfo.goal;
    if (goal > 0 && goal < none && score >= goal)
        clock->FinishRound(bl_MatchTimeManager::RoundFinishCause::GameModeLogic);
}

// --- Teams ---

static int ScoreOf(Team team) {
    const Room* room = Realtime().CurrentRoom();
    return room ? bl_Extensions::GetRoomScore(*room, team) : 0;
}

void TeamScoredMode::OnPlayed() { ShowScores(); }

void TeamScoredMode::ShowScores() const {
    if (const auto panel = MatchScorePanel::Instance()) panel->SetScores(ScoreOf(Team::Team1), ScoreOf(Team::Team2));
}

void TeamScoredMode::OnLocalPoint(int, Team team) {
    if (Room* room = Realtime().CurrentRoom()) bl_Extensions::SetTeamScore(*room, team, 1);
}

void TeamScoredMode::OnRoomPropertiesUpdate(const ValueTable& changed) {
    for (const auto& [key, team] :
         {std::pair(PropertiesKeys::Team1Score, Team::Team1), std::pair(PropertiesKeys::Team2Score, Team::Team2)}) {
        if (!changed.Has(key)) continue;
        ShowScores();
        EndRoundAt(ScoreOf(team));
    }
}

Team TeamScoredMode::GetWinnerTeam() const {
    const int first = ScoreOf(Team::Team1), second = ScoreOf(Team::Team2);
    return first > second ? Team::Team1 : second > first ? Team::Team2 : Team::None;
}

bool TeamScoredMode::isLocalPlayerWinner() const {
    const Team winner = GetWinnerTeam();
    return winner != Team::None && winner == myTeam();
}

std::string TeamScoredMode::WinnerName() const {
    const Team winner = GetWinnerTeam();
    return winner == Team::None ? bl_GameTexts::NoOneWonName : bl_Extensions::GetTeamName(winner);
}

}  // namespace game::TarnwickOnline
