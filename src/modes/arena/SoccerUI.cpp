#include "modes/arena/SoccerUI.h"

#include <string>
#include <utility>

namespace game {

void SoccerUI::Wake() { HideWinLose(); }

void SoccerUI::OnEnable() {
    StartRoutine(WaitForMatch());
    StartRoutine(WatchTeam());
}

void SoccerUI::OnDisable() { Bind(nullptr); }

Routine SoccerUI::WaitForMatch() {
    while (!SoccerMatchManager::Instance()) co_await NextFrame();
    Bind(SoccerMatchManager::Instance().Get());
}

Routine SoccerUI::WatchTeam() {
    for (;;) {
        co_await Seconds(0.5f);
        const SoccerTeam team = SoccerMatchManager::LocalTeam();
        if (std::exchange(_localTeam, team) == team) continue;
        ShowTeam();
        ShowWinLose();
    }
}

void SoccerUI::Bind(SoccerMatchManager* match) {
    if (_matchManager == match) return;
    if (_matchManager) {
        _matchManager->ScoreChanged.RemoveAll(*this);
        _matchManager->MatchStarted.RemoveAll(*this);
        _matchManager->MatchStopped.RemoveAll(*this);
        _matchManager->MatchFinished.RemoveAll(*this);
    }
    _matchManager = Ref<SoccerMatchManager>(match);
    if (!match) return;
    match->ScoreChanged.Add(*this, &SoccerUI::UpdateScore);
    match->MatchStarted.Add(*this, &SoccerUI::HideWinLose);
    match->MatchStopped.Add(*this, &SoccerUI::HideWinLose);
    match->MatchFinished.Add(*this, &SoccerUI::OnMatchFinished);
    _localTeam = SoccerMatchManager::LocalTeam();
    UpdateScore(match->TeamAScore(), match->TeamBScore());
    ShowTeam();
    ShowWinLose();
}

void SoccerUI::UpdateScore(int teamAScore, int teamBScore) {
    _teamAScoreText->SetText(std::to_string(teamAScore));
    _teamBScoreText->SetText(std::to_string(teamBScore));
}

void SoccerUI::ShowTeam() {
    const bool first = _localTeam == SoccerTeam::TeamA;
    _teamBlue->SetActive(_teamAUsesBlue == first);
    _teamRed->SetActive(_teamAUsesBlue != first);
    _scoreBackground->sprite = _teamAUsesLeftBackground == first ? _backScoreLeft : _backScoreRight;
}

void SoccerUI::ShowWinLose() {
    const bool isOver = _matchManager && _matchManager->HasWinner();
    if (isOver) _winLoseImage->sprite = _matchManager->HasLocalTeamWon() ? _youWin : _youLose;
    _winLosePanel->SetActive(isOver);
}

}  // namespace game
