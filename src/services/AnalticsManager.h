#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

#include "core/Singleton.h"
#include "engine/base/Static.h"
#include "engine/base/Value.h"
#include "services/CloudAnalyticManager.h"
#include "services/GlobalStates.h"
#include "services/OptimizationLog.h"
#include "services/UserFirstStepsTracker.h"

namespace game {

enum class GameMode;  // see online/lobby/GameMode.h

// Sends the game's events to the analytics service, with one function for each kind of event. It also counts how long
// the game is played. "DefaultData" means the play times and numbers of core/Analytics.h.
class AnalticsManager : public NewestSingleton<AnalticsManager> {
public:
    bool Clear = false;  // deletes all preferences when the game starts

    static std::string UserProfileId();

    static void SendEvent(std::string_view eventName);
    static void SendEvent(std::string_view eventName, std::string_view value);
    static void SendEvent(std::string_view eventName, std::string_view param, std::string_view value);

    // --- Advertising ---
    static void InterAnalitic();
    static void RewardAnalitic(std::string_view type, std::string_view id);
    static void Banner();
    static void AdsWindowOpened() { SendWithDefaultData("ads_window_opened"); }
    static void AdsWindowClickAd() { SendWithDefaultData("ads_window_click_ad"); }

    // --- Maps and time ---
    static void MapStarted(std::string_view mapName);
    // For a map in a room; `starts` counts on this device.
    static void MapStarted(std::string_view mapName, int starts);
    static void ModesPlaytime(std::string_view modeName, int64_t minutes);
    // These three are called by the game but send nothing.
    static void MapClosed(std::string_view mapName, float seconds);
    static void KelvaryMenuButtonPressed(std::string_view section);
    static void TotalPlaytime(int64_t minutes);

    // --- What the player does ---
    static void PvpArenaStartedFirstTime();
    static void Cloud(std::string_view eventName);
    static void OnRedeemCodeApply(std::string_view code);
    static void Editors(std::string_view eventName);
    static void UserFirstSteps(UserFirstStepsTracker::StepType step);
    static void Saves(std::string_view buttonName);  // a button in the list of saved maps
    static void ModEditor(std::string_view buttonName);
    static void Shop(std::string_view objectName);  // an object was downloaded
    static void SendSelectBlackHoleGun() { SendWithDefaultData("SelectBlackHoleGun"); }
    static void SendUsePortalGun() { SendWithDefaultData("UsePortalGun"); }
    static void RpRoleSelected(std::string_view role);
    static void OnLocalNotificationsClick(std::string_view place);
    static void OnLocalNotificationsStatus(bool allowed);

    // --- The way into rooms ---
    enum class MultGameStartWay {
        Search,  // the game chose the room, or made one
        Server   // the player chose or made the room
    };
    static void MultiplayerLobbyOpen() { SendWithDefaultData("lobby_open"); }
    static void PlayOnlineClick() { SendWithDefaultData("play_online_click"); }
    static void MultiplayerLobbySearch(GameMode mode);
    static void MultiplayerServerListOpen(std::optional<GameMode> filter = {});
    static void MultiplayerCreateServerOpen() { SendWithDefaultData("create_server_open"); }
    static void MultiplayerCreateServerStart(std::string_view serverName, bool isPrivate, GameMode mode,
                                             std::string_view mapType);
    static void MultiplayerGameStart(GameMode mode, MultGameStartWay way, int membersCount, bool isPrivate,
                                     std::string_view serverName, std::string_view mapType);
    static void MultiplayerRpGameStart() { SendWithDefaultData("role_play_game_start"); }
    static void MultiplayerAction() { SendWithDefaultData("multiplayer_action"); }
    static void MultiplayerCodeJoin(bool success);
    static void MultiplayerMapSelected(std::string_view mapName);  // a public map
    static void MultiplayerSelectGameType(bool isSingleGame);

    // --- In rooms ---
    static void MultiplayerLowestFPS(GameMode mode, std::string_view mapType, int membersCount,
                                     std::string_view popularObject, std::string_view serverName);
    static void MultiplayerHighestPING(GameMode mode, std::string_view mapType, int membersCount,
                                       std::string_view serverName);
    static void MultiplayerLimitReached(GameMode mode, std::string_view mapType, int membersCount,
                                        std::string_view hostAppTelemetryId);
    static void MultiplayerObjectSpawned(std::string_view objectName, GameMode mode, MultGameStartWay way,
                                         int membersCount, bool isPrivate, std::string_view serverName,
                                         std::string_view mapType);
    static void MultiplayerGamePlaytime(int seconds);

    static inline Static<bool> MenuUnloaded{false};

    void AwakeSingleton() override;
    void Start() override;
    void OnApplicationPause(bool paused) override;
    // Counts play time as online or as offline. The total counts it in any case.
    void SwitchCountPlayTimeMode(bool online);

private:
    // Report sends an event, ReportAndLog also writes it to the log.
    static void Report(std::string_view eventName, const ValueTable& parameters);
    static void ReportAndLog(std::string_view eventName, const ValueTable& parameters);
    static void SendWithDefaultData(std::string_view eventName, const ValueTable& parameters = {});

    // Adds a second to the counter for each second of game time, and calls `report` about once a minute.
    using Counter = int64_t (*)();
    Routine CountPlayTime(Counter seconds, void (*set)(int64_t), void (*report)(), bool reportsAtOnce);

    RoutineHandle LastStartedPlayTimeCountRoutine;
    bool onetime = false;  // the pause was reported already
};

}  // namespace game
