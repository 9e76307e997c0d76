#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/net/Room.h"
#include "online/session/PlayerState.h"
#include "online/session/Team.h"
#include "online/session/ZarvekRoomInfo.h"

namespace game::TarnwickOnline {

// Reads and writes what a match keeps in the properties of players and rooms. A value that is missing or of another
// kind counts as 0, or as the function's comment says.
struct bl_Extensions {
    // --- Players ---
    static int GetKills(const Player& player);
    static int GetDeaths(const Player& player);
    static int GetPlayerScore(const Player& player);
    // Add to the player's count. Offline they do nothing.
    static void PostKill(Player& player, int count);
    static void PostDeaths(Player& player, int count);
    static void PostScore(Player& player, int points);
    static void ResetKillsAndDeaths(Player& player);
    // Whether the kills, deaths and score of the player on this device are of the match that the room plays now: he has
    // left it, and is back.
    static bool HasCountsOf(const Room& room);
    static Team GetPlayerTeam(const Player& player);  // Team::None if the property is missing
    static void SetPlayerTeam(Player& player, Team team);
    static std::string NickNameAndRole(const Player& player);
    static bool isTeamMate(const Player& player);  // of this device's player
    static std::vector<Player*> GetPlayersInTeam(Team team);
    static std::vector<Player*> GetSortPlayerByKills();  // all players of the room, most kills first

    // --- Rooms ---
    static int GetRoomScore(const Room& room, Team team);
    // Adds points, also when others do so at the same time. `All` counts for the second team, `None` for nobody.
    static void SetTeamScore(Room& room, Team team, int points);
    static void SetRedGreenLight_GameState(Room& room, int state);
    static int GetRedGreenLight_GameState(const Room& room);
    static void SetRedGreenLight_CurrentTime(Room& room, float seconds);
    static float GetRedGreenLight_CurrentTime(const Room& room);  // -1 if the property is missing
    static void SetRedGreenLight_SongNumber(Room& room, int number);
    static int GetRedGreenLight_SongNumber(const Room& room);
    static GameModeSettings::GameMode GetGameMode(const Room& room);  // FFA if the property is missing
    static ZarvekRoomInfo GetRoomInfo(const Room& room);

    // --- Modes and teams ---
    // Returns null if the game does not have this mode.
    static const GameModeSettings* GetModeInfo(GameModeSettings::GameMode mode);
    static std::string GetName(GameModeSettings::GameMode mode);
    static std::string GetTeamName(Team team);
    static Color GetTeamColor(Team team, float alpha = 0);  // alpha 0: that of the team's colour
    static Team OppsositeTeam(Team team);

    // The class that the player has chosen, saved on this device.
    static void SavePlayerClass(PlayerClass chosen);
    static PlayerClass GetSavePlayerClass();

    // Whether all bits of `lookingForFlag` are set in `value`.
    template <class E> static bool IsEnumFlagPresent(E value, E lookingForFlag) {
        return (int64_t(value) & int64_t(lookingForFlag)) == int64_t(lookingForFlag);
    }
};

}  // namespace game::TarnwickOnline
