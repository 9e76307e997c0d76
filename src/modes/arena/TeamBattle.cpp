#include "modes/arena/TeamBattle.h"

#include <algorithm>
#include <utility>

#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "actors/SpawnActor.h"
#include "core/CustomGameplayTools.h"
#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "engine/base/Clock.h"
#include "engine/base/World.h"
#include "engine/net/RealtimeClient.h"
#include "modes/arena/TeamKills.h"
#include "online/lobby/Leaderboard.h"
#include "online/lobby/TeamSelector.h"
#include "online/play/BattlePlaces.h"
#include "online/play/Map.h"
#include "online/play/SpawnArea.h"
#include "online/session/NetPlayer.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/bl_Extensions.h"
#include "online/session/match/bl_MatchTimeManager.h"

namespace game {

using TarnwickOnline::bl_Extensions;
using TarnwickOnline::Leaderboard;
using TarnwickOnline::PropertiesKeys;
using TarnwickOnline::Team;
using TarnwickOnline::TeamSelector;

namespace {
constexpr auto botType = GameObjectType::Combine;  // a gunman
constexpr int botsInTeam = 3;

bool HasBots() {
    const Room* room = Realtime().CurrentRoom();
    return room && room->Get<bool>("WithBots");
}

int KillsOf(const Player& player) {
    constexpr int most = 1'000'000;  // a changed game can send any number
    return std::clamp(bl_Extensions::GetKills(player), 0, most);
}
}  // namespace

MethodTable TeamBattle::Methods() {
    return Component::Methods().With({{"ResetRound", &TeamBattle::ResetRound, Caller::OwnerOrHost},
                                      {"ReplaceBotByPlayer", &TeamBattle::ReplaceBotByPlayer, Caller::Anybody},
                                      {"SpawnEnemyOnRoomLeft", &TeamBattle::SpawnEnemyOnRoomLeft, Caller::Anybody}});
}

bool TeamBattle::DecidesHere() const {
    const auto rounds = TeamKills::Instance();
    return rounds ? rounds->DecidesHere() : Realtime().IsHost();
}

int TeamBattle::Decider() const {
    const auto rounds = TeamKills::Instance();
    return rounds ? ViewOf(rounds->gameObject)->Controller() : 0;
}

TarnwickOnline::SpawnArea* TeamBattle::GetSpawnArea(TeamType team) const {
    const bool isAlpha = team == TeamType::Alpha;
    if (const auto places = TarnwickOnline::BattlePlaces::Instance())
        return (isAlpha ? places->alpha : places->delta).Get();
    if (const auto& area = (isAlpha ? _alphaTeam : _deltaTeam).Spawner) return area.Get();
    const auto map = TarnwickOnline::Map::Instance();
    return map ? map->Spawner.Get() : nullptr;
}

// --- Rounds ---

void TeamBattle::Join(TeamType team) {
    const auto rounds = TeamKills::Instance();
    if (!rounds) return;
    if (rounds->DecidesHere()) {
        if (!IsMasterStartsGame && HasBots()) StartEnemiesSpawner();
        rounds->BeginRound();
        UpdateKills();
    }
    rounds->Show();
    View().Call(&TeamBattle::ReplaceBotByPlayer, Target::All.ViaServer().LatestOnly(), team);
}

void TeamBattle::EndRound() {
    if (const auto rounds = TeamKills::Instance()) rounds->EndRound();
}

void TeamBattle::RestartGame() {
    if (const auto rounds = TeamKills::Instance()) rounds->ChooseAgain();
    SetScore(0, 0);
    const NetPlayer* own = NetPlayer::Instance();
    View().Call(&TeamBattle::ResetRound, Target::All.ViaServer(), own ? own->ViewId() : 0);
}

// The first argument, the view of the sender's body, is ignored: a dead sender has none. The call's sender counts.
void TeamBattle::ResetRound(int, const CallInfo& info) {
    IsRoundEnded = IsMasterStartsGame = false;
    joined.clear();
    orders.clear();
    _alphaTeam.Kills = _deltaTeam.Kills = 0;
    if (auto* actors = ActorsController::Instance()) actors->CombatActors.clear();
    bl_Extensions::ResetKillsAndDeaths(Realtime().Me());
    // Tells those who are away that their kills were of another round.
    if (const auto clock = TarnwickOnline::bl_MatchTimeManager::Instance()) clock->RestartTime();
    if (KeepsScoreFor(info.sender)) SetScore(0, 0);  // a newer game does this in RestartGame
    if (const auto rounds = TeamKills::Instance(); rounds && rounds->DecidesHere()) rounds->TellKills(0, 0);
    LoggerHelper::Log("ResetRound");
    const auto board = Leaderboard::Instance();
    if (const auto selector = TeamSelector::Instance(); selector && info.sender == Realtime().Me().Number())
        selector->Show();
    else if (board && board->IsFinished())  // this player still reads the results while the next round runs
        TeamSelector::StepAside();
}

// Sends the kills and the state of the round to the other devices.
void TeamBattle::Stream(NetworkStream& stream) {
    stream.Sync(_alphaTeam.Kills);
    stream.Sync(_deltaTeam.Kills);
    bool isRoundEnded = IsRoundEnded, isMasterStartsGame = IsMasterStartsGame;
    stream.Sync(isRoundEnded);
    stream.Sync(isMasterStartsGame);
}

// --- Kills ---

void TeamBattle::Update() {
    if (IsRoundEnded) return DeactivateFighters();
    if (Time().Now() < nextCount || !DecidesHere()) return;
    nextCount = Time().Now() + 1;
    UpdateKills();
    // Bots that fell over when they were spawned must be activated again.
    for (game::CombatActorBase* bot : FindComponents<game::CombatActorBase>()) {
        if (!bot->IsInTeam()) continue;
        if (!bot->isActive && !bot->dead) bot->Activate();
        // The bots of the team that is behind shoot faster. So each round stays open, whoever plays.
        const int ahead = (_alphaTeam.Kills - _deltaTeam.Kills) * (bot->Team == TeamType::Alpha ? 1 : -1);
        bot->timeBetweenAttack = std::clamp(0.35f + 0.03f * float(ahead), 0.2f, 1.0f);
    }
}

// The room keeps the score, and each killer's device adds to it. So no kill is lost when the killer or the host leaves.
// Each kill counts for the side that the killer was on.
void TeamBattle::AddKills(TeamType team, int kills) {
    Room* room = Realtime().CurrentRoom();
    if (room && !IsRoundEnded)
        bl_Extensions::SetTeamScore(*room, team == TeamType::Alpha ? Team::Team1 : Team::Team2, kills);
}

// Also called for kills that arrive after the end of the round: the killer did not know of it yet.
void TeamBattle::OnRoomProperties(const ValueTable& changed) {
    if (changed.Has(PropertiesKeys::Team1Score) || changed.Has(PropertiesKeys::Team2Score)) UpdateKills();
}

void TeamBattle::UpdateKills() {
    const Room* room = Realtime().CurrentRoom();
    const auto rounds = TeamKills::Instance();
    if (!room || !rounds || !DecidesHere()) return;
    _alphaTeam.Kills = bl_Extensions::GetRoomScore(*room, Team::Team1);
    _deltaTeam.Kills = bl_Extensions::GetRoomScore(*room, Team::Team2);
    rounds->TellKills(_alphaTeam.Kills, _deltaTeam.Kills);
}

// --- Friends with an earlier version of the game ---

bool TeamBattle::KeepsScoreFor(int player) const {
    const Room* room = Realtime().CurrentRoom();
    const Player* other = room ? room->Find(player) : nullptr;
    const auto addsToScore = [](const Player* each) { return each->Get<bool>(PropertiesKeys::AddsToTeamScore); };
    if (!other || addsToScore(other)) return false;
    const auto first = std::ranges::find_if(room->Players(), addsToScore);
    return first != room->Players().end() && (*first)->IsMe();
}

void TeamBattle::SetScore(int alphaKills, int deltaKills) {
    if (Room* room = Realtime().CurrentRoom())
        room->SetProperties({{PropertiesKeys::Team1Score, alphaKills}, {PropertiesKeys::Team2Score, deltaKills}});
}

void TeamBattle::Start() {
    if (const Room* room = Realtime().CurrentRoom())
        for (const Player* player : room->Players()) knownKills[player->Number()] = KillsOf(*player);
}

// Adds the new kills of a player to the room's score if his game is of an earlier version and doesn't add them.
void TeamBattle::OnPlayerProperties(Player& player, const ValueTable& changed) {
    if (!changed.Has(PropertiesKeys::KillsKey)) return;
    const int kills = KillsOf(player);
    const int added = kills - std::exchange(knownKills[player.Number()], kills);
    if (added > 0 && KeepsScoreFor(player.Number()))
        bl_Extensions::SetTeamScore(*Realtime().CurrentRoom(), bl_Extensions::GetPlayerTeam(player), added);
}

// --- Bots ---

bool TeamBattle::IsBot(const game::CombatActorBase& actor) {
    const NetworkView* view = ViewOf(actor.gameObject);
    return actor.IsInTeam() || !view || view->Owner() == 0;
}

void TeamBattle::DeactivateFighters() {
    const auto* actors = ActorsController::Instance();
    if (!actors) return;
    for (const auto& actor : std::vector(actors->CombatActors))
        if (actor && actor->isActive && actor->IsInTeam()) actor->Deactivate();
}

// Does nothing if there are bots: the map's own, or those of the last round.
void TeamBattle::StartEnemiesSpawner() {
    const auto actors = FindComponents<game::CombatActorBase>();
    const bool hasBots = std::ranges::any_of(actors, [](const auto* actor) { return IsBot(*actor); });
    if (hasBots || !orders.empty()) return;
    for (const TeamType team : {TeamType::Alpha, TeamType::Delta})
        for (int i = 0; i < botsInTeam; ++i) SpawnEnemy(team);
}

void TeamBattle::SpawnEnemy(TeamType team) {
    orders.push_back({++lastOrder, team});
    StartRoutine(BringEnemy(orders.back()));
}

Routine TeamBattle::BringEnemy(Order order) {
    const TarnwickOnline::SpawnArea* area = GetSpawnArea(order.team);
    if (!area) co_return;
    game::CombatActorBase* bot = co_await SpawnActor(botType, area->GetPoint(), area->GetRotation(), true);
    // The order is gone if a player took the bot's place while it loaded, or the round ended.
    const bool isWanted = std::erase_if(orders, [&](const Order& each) { return each.number == order.number; }) > 0;
    if (!bot) co_return;
    if (isWanted)
        PutInTeam(*bot, order.team);
    else
        Realtime().DestroyForAll(ViewOf(bot->gameObject)->gameObject);
}

void TeamBattle::PutInTeam(game::CombatActorBase& bot, TeamType team) const {
    bot.SetTeam(team);
    bot.gameObject.name = Format("Enemy ({0})", NameOf(team));
    CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::TryToActivateAllBots, &bot, {},
                                                     Target::All.LatestOnly());
}

// Counts also bots that are still loading, and players who are dead.
int TeamBattle::MembersOf(TeamType team) const {
    const auto bots = FindComponents<game::CombatActorBase>();
    const auto players = bl_Extensions::GetPlayersInTeam(team == TeamType::Alpha ? Team::Team1 : Team::Team2);
    return int(std::ranges::count(bots, team, [](const game::CombatActorBase* bot) { return bot->Team; }) +
               std::ranges::count(orders, team, &Order::team) + std::ssize(players));
}

// Every device sends this call, not only the host's: the one who left may be the host. Only the first call brings a
// bot, since the team is full again after it.
void TeamBattle::OnPlayerLeft(Player& leaver) {
    if (IsRoundEnded) return;
    if (IsMasterStartsGame && HasBots()) {
        const bool isAlpha = bl_Extensions::GetPlayerTeam(leaver) == Team::Team1;
        View().Call(&TeamBattle::SpawnEnemyOnRoomLeft, Target::All.ViaServer().LatestOnly(),
                    isAlpha ? TeamType::Alpha : TeamType::Delta);
        LoggerHelper::Log("Spawned");
    }
    LoggerHelper::Log(Format("Left room:{0} | {1}", leaver.Nickname(), leaver.IsHost()));
}

void TeamBattle::OnHostSwitched(Player& host) {
    LoggerHelper::Log(
        Format("Master switched: {0} | Left players: {1}", host.Nickname(), Realtime().CurrentRoom()->PlayerCount()));
}

void TeamBattle::SpawnEnemyOnRoomLeft(TeamType team) {
    const bool isTeam = team == TeamType::Alpha || team == TeamType::Delta;
    if (isTeam && DecidesHere() && IsMasterStartsGame && MembersOf(team) < botsInTeam) SpawnEnemy(team);
}

// Called on a device that has taken over the battle. Bots ordered by the previous device may have no team, or never
// appear: the former get a team, the latter are ordered again.
void TeamBattle::TakeOverBots() {
    LoggerHelper::Log("Transfered");
    if (!HasBots()) return;
    for (game::CombatActorBase* bot : FindComponents<game::CombatActorBase>())
        if (IsBot(*bot) && !bot->IsInTeam())
            PutInTeam(*bot, MembersOf(TeamType::Alpha) < botsInTeam ? TeamType::Alpha : TeamType::Delta);
    for (const TeamType team : {TeamType::Alpha, TeamType::Delta})
        while (MembersOf(team) < botsInTeam) SpawnEnemy(team);
}

void TeamBattle::RespawnEnemy(game::CombatActorBase& actor) {
    const TarnwickOnline::SpawnArea* area = GetSpawnArea(actor.Team);
    if (!area) return;
    CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::ForceAwakeFromDeath, &actor,
                                                     {area->GetPoint(), area->GetRotation()}, Target::All.ViaServer());
    CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::TryToActivateAllBots, &actor, {},
                                                     Target::All.LatestOnly());
}

void TeamBattle::ReplaceBotByPlayer(TeamType playerTeam, const CallInfo& info) {
    if (!DecidesHere() || IsRoundEnded || info.replayed || !joined.insert(info.sender).second) return;
    const auto bots = FindComponents<game::CombatActorBase>();
    // When several players choose at once, the bots of the first ones are still there.
    const auto bot = std::ranges::find_if(
        bots, [&](const game::CombatActorBase* each) { return each->Team == playerTeam && !each->IsDestroying(); });
    const auto order = std::ranges::find(orders, playerTeam, &Order::team);
    if (bot != bots.end()) {
        if (const NetworkView* view = ViewOf((*bot)->gameObject)) Realtime().DestroyForAll(view->gameObject);
        LoggerHelper::Log("Destroyed");
    } else if (order != orders.end()) {
        orders.erase(order);
    }
}

}  // namespace game
