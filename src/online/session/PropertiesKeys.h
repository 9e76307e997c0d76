#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace game::TarnwickOnline {

// Names under which a match keeps what all devices of the room share, and the codes of its events.
struct PropertiesKeys {
    // --- Properties of the room ---
    static constexpr const char* TimeRoomKey = "rTr";        // int, seconds
    static constexpr const char* GameModeKey = "rGm";        // name of a GameModeSettings::GameMode
    static constexpr const char* SceneNameKey = "rLn";       // the map's id
    static constexpr const char* CustomSceneName = "rCsn";   // the map's name
    static constexpr const char* RoomRoundKey = "rGpr";      // name of a RoundStyle
    static constexpr const char* RoomGoal = "rG";            // int: kills or captures that end the match
    static constexpr const char* TeamSelectionKey = "rAt";   // bool: teams are filled by themselves
    static constexpr const char* RoomFriendlyFire = "rFf";   // bool
    static constexpr const char* MaxPing = "rMp";            // int, milliseconds
    static constexpr const char* RoomPassword = "rPsw";      // always empty: the server has it
    static constexpr const char* WithBotsKey = "rWb";        // bool
    static constexpr const char* Team1Score = "rTs1";        // int
    static constexpr const char* Team2Score = "rTs2";        // int
    static constexpr const char* TimeState = "rTs";          // int, a RoomTimeState
    static constexpr const char* StartTimeKey = "RoomTime";  // float: server time at which the clock started
    // Properties of the mode "red light, green light"
    static constexpr const char* RedGreenLight_GameState = "rRgLst";    // int
    static constexpr const char* RedGreenLight_CurrentTime = "rRgLct";  // float, seconds
    static constexpr const char* RedGreenLight_SongNumber = "rRgLsn";   // int

    // --- Properties of a player ---
    static constexpr const char* TeamKey = "Team";    // name of a Team
    static constexpr const char* KillsKey = "Kills";  // int, in this match; so are the next two
    static constexpr const char* DeathsKey = "Deaths";
    static constexpr const char* ScoreKey = "Score";
    static constexpr const char* UserRole = "UserRole";            // text before the player's name
    static constexpr const char* PlayerTotalScore = "TotalScore";  // int: over all rounds
    static constexpr const char* IsTempMaster = "IsTempMaster";    // bool: the player stands in for a host who is away
    static constexpr const char* IsWatchingAd = "IsWatchingAd";    // bool
    // bool: the player's game is in the background or paused
    static constexpr const char* IsSuspended = "IsSuspended";
    static constexpr const char* PlayerPing = "PlayerPing";  // int, milliseconds
    // bool: the player's game expects the host to say whose kill it is
    static constexpr const char* KillsAreTold = "KillsAreTold";
    // bool: the player's game adds his kills to the team's score in the room. Games of earlier versions don't.
    static constexpr const char* AddsToTeamScore = "AddsToTeamScore";

    // --- Events ---
    static constexpr uint8_t KickPlayerEvent = 101;
    static constexpr uint8_t ChatEvent = 105;
    static constexpr uint8_t KillFeedEvent = 106;
    static constexpr uint8_t NetworkItemInstance = 111;
    static constexpr uint8_t NetworkItemChange = 112;
    static constexpr uint8_t WeaponPickUpEvent = 113;
    static constexpr uint8_t VoteEvent = 114;
    static constexpr uint8_t CaptureOfFlagMode = 117;
    static constexpr uint8_t DoorSystem = 119;
    static constexpr uint8_t CountdownEvent = 120;
    static constexpr uint8_t LobbyHostLeavesEvent = 125;
    // Codes of modes that no room plays: never sent, but no other event may use them.
    static constexpr uint8_t WaitingPlayerReadyEvent = 102;
    static constexpr uint8_t WaitingInitialSyncEvent = 103;
    static constexpr uint8_t WaitingStartGame = 104;
    static constexpr uint8_t DemolitionEvent = 107;
    static constexpr uint8_t DMBombEvent = 108;
    static constexpr uint8_t KillStreakEvent = 109;
    static constexpr uint8_t BattleRoyalEvent = 110;
    static constexpr uint8_t EliminationGameMode = 115;
    static constexpr uint8_t KillConfirmedGameMode = 116;
    static constexpr uint8_t DropManager = 118;

    // --- Stored preferences ---
    static constexpr const char* KickKey = "Kick";  // 1: the player was voted out of a room
    static std::string GetUniqueKey(std::string_view key);
    static std::string GetUniqueKeyForPlayer(std::string_view key, std::string_view player);
    static bool GetBoolPrefs(std::string_view key, bool otherwise);
    static void SetBoolPrefs(std::string_view key, bool value);
};

}  // namespace game::TarnwickOnline
