#include "modes/arena/TeamKills.h"

#include <algorithm>
#include <cmath>

#include "actors/CombatActorBase.h"
#include "core/CustomGameplayTools.h"
#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "modes/arena/TeamBattle.h"
#include "online/lobby/Leaderboard.h"
#include "online/lobby/TeamSelector.h"

namespace game {

using TarnwickOnline::Leaderboard;
using TarnwickOnline::TeamSelector;

MethodTable TeamKills::Methods() {
    return Match::Methods().With({{"UpdateKills", &TeamKills::UpdateKills, Caller::OwnerOrHost},
                                  {"OnRoundEnd", &TeamKills::OnRoundEnd, Caller::OwnerOrHost}});
}

void TeamKills::Start() {
    if (const TeamBattle* battle = TeamBattle::Instance()) companions.emplace_back(ViewOf(battle->gameObject));
}

// --- Rounds ---

void TeamKills::BeginRound() {
    if (Is(Phase::Choosing)) Enter(Phase::Round, ROUND_DURATION);
}

void TeamKills::ChooseAgain() { Enter(Phase::Choosing); }

void TeamKills::EndRound() {
    if (!DecidesHere()) return;
    if (TeamBattle* battle = TeamBattle::Instance()) battle->UpdateKills();
    Enter(Phase::Over);
    View().Call(&TeamKills::OnRoundEnd, Target::All.ViaServer());
}

void TeamKills::OnTimeUp() { EndRound(); }

void TeamKills::OnTakenOver() {
    if (TeamBattle* battle = TeamBattle::Instance(); battle && Is(Phase::Round)) battle->TakeOverBots();
}

// Called when the phase changes, and on the device of a player who joins during a round.
void TeamKills::OnPhase() {
    TeamBattle* battle = TeamBattle::Instance();
    if (!battle) return;
    battle->IsRoundEnded = Is(Phase::Over);
    battle->IsMasterStartsGame = Is(Phase::Round);
    const auto board = Leaderboard::Instance();
    if (Is(Phase::Over) && board && !board->IsFinished()) board->ShowFinish();
}

void TeamKills::OnRoundEnd() {
    TeamBattle* battle = TeamBattle::Instance();
    if (!battle) return;
    _remainingTime = 0;
    battle->IsRoundEnded = true;
    LoggerHelper::Log("Round Ended!");
    if (DecidesHere())
        for (CombatActorBase* bot : FindComponents<CombatActorBase>())
            CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::Deactivate, bot, {},
                                                             Target::All.LatestOnly());
    if (const auto board = Leaderboard::Instance(); board && !board->IsFinished()) board->ShowFinish();
}

// The device that runs the match controls all bots.
void TeamKills::OnActorAppeared(CombatActorBase& bot) {
    std::erase_if(companions, [](const auto& view) { return !view; });
    companions.emplace_back(ViewOf(bot.gameObject));
}

// Leaves characters from the catalogue to the players who placed or lift them.
bool TeamKills::Controls(const NetworkView& companion) const {
    const auto* actor = companion.GetComponentInChildren<CombatActorBase>(true);
    return !actor || TeamBattle::IsBot(*actor);
}

// --- The panel ---

void TeamKills::Show() {
    SetKillsHolders();
    panel->SetActive(true);
}

void TeamKills::SetKillsHolders() {
    const auto selector = TeamSelector::Instance();
    const bool isAlpha = selector && selector->PlayerTeam == TeamType::Alpha;
    _alphaTeamKills.Outline->SetActive(isAlpha);
    _deltaTeamKills.Outline->SetActive(!isAlpha);
}

void TeamKills::TellKills(int alphaKills, int deltaKills) {
    View().Call(&TeamKills::UpdateKills, Target::All.ViaServer().LatestOnly(), alphaKills, deltaKills);
}

void TeamKills::UpdateKills(int alphaKills, int deltaKills, const CallInfo& info) {
    TeamBattle* battle = TeamBattle::Instance();
    // A host with an earlier version of the game counts the kills, but doesn't write them into the room's score.
    if (battle && !info.replayed && battle->KeepsScoreFor(info.sender)) battle->SetScore(alphaKills, deltaKills);
    // The device that runs the match ignores the message: its own numbers are newer.
    if (battle && !DecidesHere()) {
        battle->_alphaTeam.Kills = alphaKills;
        battle->_deltaTeam.Kills = deltaKills;
    }
    _alphaTeamKills.ValueLabel->SetText(std::to_string(alphaKills));
    _deltaTeamKills.ValueLabel->SetText(std::to_string(deltaKills));
}

void TeamKills::Update() {
    if (DecidesHere()) _remainingTime = Is(Phase::Choosing) ? ROUND_DURATION : float(TimeLeft());
    const int seconds = int(_remainingTime);
    _timerLabel->SetText(Format("{0:00}:{1:00}", seconds / 60, seconds % 60));
}

void TeamKills::Stream(NetworkStream& stream) {
    float remaining = _remainingTime;
    stream.Sync(remaining);
    if (std::isfinite(remaining)) _remainingTime = std::clamp(remaining, 0.0f, ROUND_DURATION);
}

}  // namespace game
