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

// What the game reports to its event analytics, each kind of report by its name. The manager itself counts how long the
// game is played. "Default data" are the times and numbers of core/Analytics.h.
class AnalticsManager : public NewestSingleton<AnalticsManager> {
public:
    bool Clear = false;  // forgets all that is stored when the game starts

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
    static void MapStarted(std::string_view mapName, int starts);  // of a room's map on this device
    static void ModesPlaytime(std::string_view modeName, int64_t minutes);
    // Three that the game tells and nobody wants to know: they are not reported.
    static void MapClosed(std::string_view mapName, float seconds);
    static void KelvaryMenuButtonPressed(std::string_view section);
    static void TotalPlaytime(int64_t minutes);

    // --- What the player does ---
    static void PvpArenaStartedFirstTime();
    static void Cloud(std::string_view eventName);
    static void OnRedeemCodeApply(std::string_view code);
    static void Editors(std::string_view eventName);
    static void UserFirstSteps(UserFirstStepsTracker::StepType step);
    static void Saves(std::string_view buttonName);  // of the list of saved maps
    static void ModEditor(std::string_view buttonName);
    static void Shop(std::string_view objectName);  // it was downloaded
    static void SendSelectBlackHoleGun() { SendWithDefaultData("SelectBlackHoleGun"); }
    static void SendUsePortalGun() { SendWithDefaultData("UsePortalGun"); }
    static void RpRoleSelected(std::string_view role);
    static void OnLocalNotificationsClick(std::string_view place);
    static void OnLocalNotificationsStatus(bool allowed);

    // --- The way into rooms ---
    enum class MultGameStartWay {
        Search,  // the game chose the room, or made one
        Server   // the player did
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
    static void MultiplayerMapSelected(std::string_view mapName);  // a public one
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
    // Play time counts for the one or the other, and always for the total.
    void SwitchCountPlayTimeMode(bool online);

private:
    // Two kinds of entries in the log: most reports are written there, those of the simplest kinds are not.
    static void Report(std::string_view eventName, const ValueTable& parameters);
    static void ReportAndLog(std::string_view eventName, const ValueTable& parameters);
    static void SendWithDefaultData(std::string_view eventName, const ValueTable& parameters = {});

    // Adds a second to the counter each second of game time, and reports about once a minute.
    using Counter = int64_t (*)();
    Routine CountPlayTime(Counter seconds, void (*set)(int64_t), void (*report)(), bool reportsAtOnce);

    RoutineHandle LastStartedPlayTimeCountRoutine;
    bool onetime = false;  // the pause was reported
};

}  // namespace game
