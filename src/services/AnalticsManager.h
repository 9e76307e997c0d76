#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/Static.h"
#include "engine/base/Value.h"
#include "online/lobby/GameMode.h"

namespace game {

// What the game reports to its event analytics.
class AnalticsManager {
public:
    static void SendEvent(std::string_view eventName);
    static void SendEvent(std::string_view eventName, std::string_view param, std::string_view value = "None");
    static void MapStarted(std::string_view mapName);
    static void MapStarted(std::string_view mapName, int starts);  // of a room's map on this device
    static void MapClosed(std::string_view mapName, float seconds);
    static void KelvaryMenuButtonPressed(std::string_view section);  // a tab of the spawn panel was opened
    static void Cloud(std::string_view eventName);
    static void Saves(std::string_view button);     // of the list of saved maps
    static void Editors(std::string_view action);   // in one of the editors
    static void Shop(std::string_view objectName);  // it was downloaded
    static void OnRedeemCodeApply(std::string_view code);

    // --- The way into rooms ---
    enum class MultGameStartWay {
        Search,  // the game chose the room, or made one
        Server   // the player did
    };
    static void MultiplayerLobbyOpen() { SendOnline("lobby_open"); }
    static void PlayOnlineClick() { SendOnline("play_online_click"); }
    static void MultiplayerLobbySearch(GameMode mode);
    static void MultiplayerServerListOpen(std::optional<GameMode> filter = {});
    static void MultiplayerCreateServerOpen() { SendOnline("create_server_open"); }
    static void MultiplayerCreateServerStart(std::string_view serverName, bool isPrivate, GameMode mode,
                                             std::string_view mapType);
    static void MultiplayerGameStart(GameMode mode, MultGameStartWay way, int membersCount, bool isPrivate,
                                     std::string_view serverName, std::string_view mapType);
    static void MultiplayerAction() { SendOnline("multiplayer_action"); }
    static void MultiplayerCodeJoin(bool success) {
        SendEvent("multiplayer_code_join", success ? "success" : "failure");
    }
    static void MultiplayerHighestPING(GameMode mode, std::string_view mapType, int membersCount,
                                       std::string_view serverName);
    static void MultiplayerLowestFPS(GameMode mode, std::string_view mapType, int membersCount,
                                     std::string_view popularObject, std::string_view serverName);
    static void MultiplayerMapSelected(std::string_view mapName);  // a public one

    static inline Static<bool> MenuUnloaded{false};

private:
    static void SendOnline(std::string_view eventName, const ValueTable& parameters = {});  // with the times of play
};

struct AnalyticsConstants {
    static constexpr std::string_view PLAYER_AGE = "ftue_age_";
};

// Events that are reported when something has happened often enough.
class CloudAnalyticManager {
public:
    static void TryTriggerEvent(std::string_view eventName);
    // The second different map in a row is reported once.
    static void TryTriggerMapsEvent(std::string_view mapName);
};

// What the other reports say about the moment.
class GlobalStates {
public:
    static void SetCurrentMap(std::string mapName) { currentMap = std::move(mapName); }
    static void SetCurrentMultiplayerMap(const std::string& mapName) { SetCurrentMap("Multiplayer_" + mapName); }
    static const std::string& CurrentMap() { return *currentMap; }

private:
    static inline Static<std::string> currentMap;
};

// Measures how long a map takes to open.
class OptimizationLog {
public:
    static void StartTimer();
    static bool IsStarted() { return *started; }

private:
    static inline Static<bool> started{false};
    static inline Static<double> startedAt{0.0};
};

// The first steps of a new player, each reported once.
class UserFirstStepsTracker {
public:
    enum class StepType { Step_0_OpenBox, Step_1_SelectMob, Step_2_SpawnMob, Step_3_ActivatedMob };
    static void CompleteStep(StepType step);
};

}  // namespace game
