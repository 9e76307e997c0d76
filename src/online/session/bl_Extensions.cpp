#include "online/session/bl_Extensions.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "core/GameStatus.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Static.h"
#include "engine/data/Preferences.h"
#include "engine/net/RealtimeClient.h"
#include "modes/arena/TeamsManager.h"
#include "online/lobby/GameMode.h"
#include "online/session/PropertiesKeys.h"
#include "online/session/bl_GameData.h"

namespace game::TarnwickOnline {

using Keys = PropertiesKeys;

// --- Players ---

// Time at which the match began to which the kills, deaths and points of the player on this device belong. They stay
// with the player after leaving the room.
static const Static<double> countedSince;

static double StartOfMatch(const Room& room) { return room.Get<double>(Keys::StartTimeKey); }

static void Add(Player& player, const char* key, int count) {
    if (!GameStatus::IsOnline()) return;
    player.Set(key, player.Get<int>(key) + count);
    if (const Room* room = Realtime().CurrentRoom()) *countedSince = StartOfMatch(*room);
}

bool bl_Extensions::HasCountsOf(const Room& room) {
    return StartOfMatch(room) > 0 && StartOfMatch(room) == *countedSince;
}

int bl_Extensions::GetKills(const Player& player) { return player.Get<int>(Keys::KillsKey); }
int bl_Extensions::GetDeaths(const Player& player) { return player.Get<int>(Keys::DeathsKey); }
int bl_Extensions::GetPlayerScore(const Player& player) { return player.Get<int>(Keys::ScoreKey); }
// Shots may still strike after the end of a round: these kills do not count.
void bl_Extensions::PostKill(Player& player, int count) {
    const auto teams = TeamsManager::Instance();
    if (teams && teams->IsRoundEnded) return;
    Add(player, Keys::KillsKey, count);
    if (teams) teams->AddKills(GetPlayerTeam(player) == Team::Team1 ? TeamType::Alpha : TeamType::Delta, count);
}
void bl_Extensions::PostDeaths(Player& player, int count) { Add(player, Keys::DeathsKey, count); }
void bl_Extensions::PostScore(Player& player, int points) { Add(player, Keys::ScoreKey, points); }

void bl_Extensions::ResetKillsAndDeaths(Player& player) {
    player.SetProperties({{Keys::KillsKey, 0}, {Keys::DeathsKey, 0}});
}

Team bl_Extensions::GetPlayerTeam(const Player& player) {
    return EnumFromName<Team>(player.Get<std::string>(Keys::TeamKey)).value_or(Team::None);
}

void bl_Extensions::SetPlayerTeam(Player& player, Team team) { player.Set(Keys::TeamKey, NameOf(team)); }

std::string bl_Extensions::NickNameAndRole(const Player& player) {
    const std::string role = player.Get<std::string>(Keys::UserRole);
    return role.empty() ? player.Nickname() : "<b>" + role + "</b> " + player.Nickname();
}

bool bl_Extensions::isTeamMate(const Player& player) { return GetPlayerTeam(player) == GetPlayerTeam(Realtime().Me()); }

std::vector<Player*> bl_Extensions::GetPlayersInTeam(Team team) {
    std::vector<Player*> found;
    if (const Room* room = Realtime().CurrentRoom())
        std::ranges::copy_if(room->Players(), std::back_inserter(found),
                             [team](const Player* player) { return GetPlayerTeam(*player) == team; });
    return found;
}

std::vector<Player*> bl_Extensions::GetSortPlayerByKills() {
    const Room* room = Realtime().CurrentRoom();
    std::vector<Player*> players = room ? room->Players() : std::vector<Player*>();
    std::ranges::stable_sort(players, std::greater(), [](const Player* player) { return GetKills(*player); });
    return players;
}

// --- Rooms ---

int bl_Extensions::GetRoomScore(const Room& room, Team team) {
    if (team != Team::Team1 && team != Team::Team2) return 0;
    return room.Get<int>(team == Team::Team1 ? Keys::Team1Score : Keys::Team2Score);
}

void bl_Extensions::SetTeamScore(Room& room, Team team, int points) {
    if (team == Team::None) return;
    room.Change(team == Team::Team1 ? Keys::Team1Score : Keys::Team2Score,
                [points](const Value& now) { return now.To<int>().value_or(0) + points; });
}

void bl_Extensions::SetRedGreenLight_GameState(Room& room, int state) {
    room.Set(Keys::RedGreenLight_GameState, state);
}
int bl_Extensions::GetRedGreenLight_GameState(const Room& room) { return room.Get<int>(Keys::RedGreenLight_GameState); }
void bl_Extensions::SetRedGreenLight_CurrentTime(Room& room, float seconds) {
    room.Set(Keys::RedGreenLight_CurrentTime, seconds);
}
float bl_Extensions::GetRedGreenLight_CurrentTime(const Room& room) {
    const auto seconds = float(room.Get<double>(Keys::RedGreenLight_CurrentTime, -1));
    return std::isfinite(seconds) ? seconds : -1;
}
void bl_Extensions::SetRedGreenLight_SongNumber(Room& room, int number) {
    room.Set(Keys::RedGreenLight_SongNumber, number);
}
int bl_Extensions::GetRedGreenLight_SongNumber(const Room& room) {
    return room.Get<int>(Keys::RedGreenLight_SongNumber);
}

GameModeSettings::GameMode bl_Extensions::GetGameMode(const Room& room) {
    using GameMode = GameModeSettings::GameMode;
    return EnumFromName<GameMode>(room.Get<std::string>(Keys::GameModeKey)).value_or(GameMode::FFA);
}

ZarvekRoomInfo bl_Extensions::GetRoomInfo(const Room& room) {
    ZarvekRoomInfo info;
    info.roomName = room.Name();
    info.mapName = room.Get<std::string>(Keys::CustomSceneName);
    info.sceneName = room.Get<std::string>(Keys::SceneNameKey);
    info.gameMode = GetGameMode(room);
    info.goal = room.Get(Keys::RoomGoal, info.goal);
    info.time = room.Get(Keys::TimeRoomKey, info.time);
    info.maxPing = room.Get(Keys::MaxPing, info.maxPing);
    info.maxPlayers = room.Capacity();
    info.friendlyFire = room.Get(Keys::RoomFriendlyFire, info.friendlyFire);
    info.withBots = room.Get(Keys::WithBotsKey, info.withBots);
    info.autoTeamSelection = room.Get(Keys::TeamSelectionKey, info.autoTeamSelection);
    if (const auto style = EnumFromName<RoundStyle>(room.Get<std::string>(Keys::RoomRoundKey)))
        info.roundStyle = *style;
    else
        info.roundStyle = RoundStyle(room.Get(Keys::RoomRoundKey, int(info.roundStyle)));
    return info;
}

// --- Modes and teams ---

const GameModeSettings* bl_Extensions::GetModeInfo(GameModeSettings::GameMode mode) {
    const auto& modes = bl_GameData::Instance().gameModes;
    const auto found = std::ranges::find(modes, mode, &GameModeSettings::gameMode);
    return found == modes.end() ? nullptr : &*found;
}

std::string bl_Extensions::GetName(GameModeSettings::GameMode mode) {
    const GameModeSettings* info = GetModeInfo(mode);
    return info ? info->ModeName : "Not define: " + std::string(NameOf(mode));
}

std::string bl_Extensions::GetTeamName(Team team) {
    const bl_GameData& data = bl_GameData::Instance();
    return team == Team::Team1 ? data.Team1Name : team == Team::Team2 ? data.Team2Name : "Solo";
}

Color bl_Extensions::GetTeamColor(Team team, float alpha) {
    const bl_GameData& data = bl_GameData::Instance();
    Color color = team == Team::Team1 ? data.Team1Color : team == Team::Team2 ? data.Team2Color : Color::White;
    if (alpha > 0) color.a = alpha;
    return color;
}

Team bl_Extensions::OppsositeTeam(Team team) {
    return team == Team::Team1 ? Team::Team2 : team == Team::Team2 ? Team::Team1 : Team::All;
}

static constexpr const char* classKey = "Kelvary.playerclass";

void bl_Extensions::SavePlayerClass(PlayerClass chosen) { Preferences().SetInt(classKey, int(chosen)); }

PlayerClass bl_Extensions::GetSavePlayerClass() { return PlayerClass(Preferences().GetInt(classKey)); }

}  // namespace game::TarnwickOnline
