#include "modes/arena/TeamBattle.h"

#include <algorithm>
#include <utility>

#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "core/CustomGameplayTools.h"
#include "engine/base/Clock.h"
#include "engine/base/World.h"
#include "engine/net/RealtimeClient.h"
#include "online/lobby/Leaderboard.h"
#include "online/lobby/TeamSelector.h"
#include "online/play/Map.h"
#include "online/play/SpawnArea.h"
#include "online/session/bl_Extensions.h"

namespace game {

using TarnwickOnline::Leaderboard;
using TarnwickOnline::TeamSelector;

MethodTable TeamBattle::Methods() {
    return Component::Methods().With({{"ResetRound", &TeamBattle::ResetRound, Caller::Host},
                                      {"ReplaceBotByPlayer", &TeamBattle::ReplaceBotByPlayer, Caller::Anybody}});
}

TarnwickOnline::SpawnArea* TeamBattle::GetSpawnArea(TeamType team) const {
    if (const auto& area = (team == TeamType::Alpha ? alphaTeam : deltaTeam).Spawner) return area.Get();
    const auto map = TarnwickOnline::Map::Instance();
    return map ? map->Spawner.Get() : nullptr;
}

// --- Rounds ---

void TeamBattle::EndRound() {
    if (!Realtime().IsHost()) return;
    UpdateKills();
    IsRoundEnded = true;
    if (const auto board = Leaderboard::Instance()) board->ShowFinish();
}

void TeamBattle::RestartGame() { View().Call("ResetRound", Target::All.ViaServer()); }

void TeamBattle::ResetRound(const CallInfo& info) {
    IsRoundEnded = IsMasterStartsGame = false;
    joined.clear();
    alphaTeam.Kills = deltaTeam.Kills = 0;
    TarnwickOnline::bl_Extensions::ResetKillsAndDeaths(Realtime().Me());
    if (const auto selector = TeamSelector::Instance(); selector && info.sender == Realtime().Me().Number())
        selector->Show();
}

void TeamBattle::Stream(NetworkStream& stream) {
    stream.Sync(alphaTeam.Kills);
    stream.Sync(deltaTeam.Kills);
    stream.Sync(IsRoundEnded);
    stream.Sync(IsMasterStartsGame);
    const auto board = Leaderboard::Instance();
    if (!stream.IsWriting() && IsRoundEnded && board && !board->IsFinished()) board->ShowFinish();
}

// --- Kills ---

void TeamBattle::Update() {
    if (IsRoundEnded) return LetFightersRest();
    if (!Realtime().IsHost() || Time().Now() < nextCount) return;
    nextCount = Time().Now() + 1;
    UpdateKills();
}

void TeamBattle::UpdateKills() {
    if (!Realtime().IsHost()) return;
    auto teams = Leaderboard::GetLeaderboardInfos();
    alphaTeam.Kills = Leaderboard::KillsOf(teams[TeamType::Alpha]);
    deltaTeam.Kills = Leaderboard::KillsOf(teams[TeamType::Delta]);
}

// --- Bots ---

void TeamBattle::LetFightersRest() {
    const auto* actors = ActorsController::Instance();
    if (!actors) return;
    for (const auto& actor : std::vector(actors->CombatActors))
        if (actor && actor->isActive && actor->IsInTeam()) actor->Deactivate();
}

void TeamBattle::RespawnEnemy(game::CombatActorBase& actor) {
    const TarnwickOnline::SpawnArea* area = GetSpawnArea(actor.Team);
    if (!area) return;
    CustomGameplayTools::InvokeActionForAllGameTypes("ForceAwakeFromDeath", &actor,
                                                     {area->GetPoint(), area->GetRotation()}, Target::All.ViaServer());
    CustomGameplayTools::InvokeActionForAllGameTypes("TryToActivateAllBots", &actor, {}, Target::All.LatestOnly());
}

void TeamBattle::TakePlace(TeamType team) {
    View().Call("ReplaceBotByPlayer", Target::All.ViaServer().LatestOnly(), team);
}

void TeamBattle::ReplaceBotByPlayer(TeamType playerTeam, const CallInfo& info) {
    if (!Realtime().IsHost() || IsRoundEnded || info.replayed || !joined.insert(info.sender).second) return;
    const auto bots = FindComponents<game::CombatActorBase>();
    const auto bot = std::ranges::find(bots, playerTeam, [](const game::CombatActorBase* each) { return each->Team; });
    if (bot == bots.end()) return;
    if (const NetworkView* view = ViewOf((*bot)->gameObject)) Realtime().DestroyForAll(view->gameObject);
}

}  // namespace game
