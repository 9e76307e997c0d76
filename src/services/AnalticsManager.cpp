#include "services/AnalticsManager.h"

#include "content/VeltroServer.h"
#include "core/Analytics.h"
#include "core/GameStatus.h"
#include "core/LoggerHelper.h"
#include "core/ModeRules.h"
#include "core/Trimmed.h"
#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Scenes.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "engine/platform/Analytics.h"
#include "online/lobby/GameMode.h"
#include "online/session/NetCore.h"
#include "services/AppTelemetryActivator.h"
#include "services/GlobalStates.h"

namespace game {

using PellionCOnline::Analytics::Analytics;
using TarnwickOnline::NetCore;

static void LogReport(std::string_view eventName, const ValueTable& parameters) {
    const std::string text = parameters.Empty() ? "" : GeneralJson::Write(parameters);
    LoggerHelper::Log("<color=green>[" + std::string(eventName) + "] - " + text + "</color>");
}

void AnalticsManager::Report(std::string_view eventName, const ValueTable& parameters) {
    AnalyticsSink& service = AppTelemetryActivator::Service();
    if (parameters.Empty())
        service.Report(std::string(eventName));
    else
        service.ReportJson(std::string(eventName), GeneralJson::Write(parameters));
}

void AnalticsManager::ReportAndLog(std::string_view eventName, const ValueTable& parameters) {
    Report(eventName, parameters);
    LogReport(eventName, parameters);
}

void AnalticsManager::SendWithDefaultData(std::string_view eventName, const ValueTable& parameters) {
    ValueTable all = Analytics::DefaultData();
    for (const auto& [name, value] : parameters) all.Set(name, value);
    ReportAndLog(eventName, all);
}

// --- The reports ---

std::string AnalticsManager::UserProfileId() { return VeltroServer::ShownId(); }

void AnalticsManager::SendEvent(std::string_view eventName) { ReportAndLog(eventName, {}); }

void AnalticsManager::SendEvent(std::string_view eventName, std::string_view value) {
    ReportAndLog(eventName, {{value, ""}});
}

void AnalticsManager::SendEvent(std::string_view eventName, std::string_view param, std::string_view value) {
    ReportAndLog(eventName, {{param, value}});
}

void AnalticsManager::InterAnalitic() {
    const ValueTable parameters{{*GlobalStates::CURRENT_MAP, "None"}};
    Report("inter_watched", parameters);
    LoggerHelper::Log("[AM] inter_watched: " + GeneralJson::Write(parameters));
}

void AnalticsManager::RewardAnalitic(std::string_view type, std::string_view id) {
    const ValueTable place{{"place", std::string(type) + "_" + std::string(id)}};
    const ValueTable parameters{{GlobalStates::GetAnalyticsMapName(), place}};
    Report("reward_watched", parameters);
    LoggerHelper::Log("[AM] reward_watched: " + GeneralJson::Write(parameters));
}

void AnalticsManager::Banner() { Report("bn_viewed", {}); }

void AnalticsManager::MapStarted(std::string_view mapName) { Report("map_started", {{"map_", mapName}}); }

void AnalticsManager::MapStarted(std::string_view mapName, int starts) {
    SendWithDefaultData("map_started", {{"name", mapName}, {"starts", starts}});
}

void AnalticsManager::ModesPlaytime(std::string_view modeName, int64_t minutes) {
    Report("modes_playtime", {{modeName, int(minutes)}});
}

void AnalticsManager::PvpArenaStartedFirstTime() { Report("pvp_arena_button", {{"click", "first_time"}}); }
void AnalticsManager::Cloud(std::string_view eventName) { Report("Cloud", {{"cloud_", eventName}}); }
void AnalticsManager::OnRedeemCodeApply(std::string_view code) { ReportAndLog("redeem_code_reward", {{code, "None"}}); }
void AnalticsManager::Editors(std::string_view eventName) { Report("Editors", {{"editors", eventName}}); }
void AnalticsManager::Saves(std::string_view buttonName) { Report("Save menu: ", {{buttonName, "pressed"}}); }
void AnalticsManager::ModEditor(std::string_view buttonName) { Report("Mod Editor: ", {{buttonName, "pressed"}}); }
void AnalticsManager::Shop(std::string_view objectName) { Report("Shop: ", {{objectName, " downloaded"}}); }

void AnalticsManager::UserFirstSteps(UserFirstStepsTracker::StepType step) {
    ReportAndLog("user_first_steps", {{NameOf(step), "None"}});
}

void AnalticsManager::RpRoleSelected(std::string_view role) { ReportAndLog("role_selected", {{"selected", role}}); }

void AnalticsManager::OnLocalNotificationsClick(std::string_view place) {
    ReportAndLog("notifications_local_click", {{place, "None"}});
}

void AnalticsManager::OnLocalNotificationsStatus(bool allowed) {
    ReportAndLog("notifications_local_status", {{allowed ? "allowed" : "declined", "None"}});
}

void AnalticsManager::MultiplayerLobbySearch(GameMode mode) {
    SendWithDefaultData("lobby_search", {{"game_type", NameOf(mode)}});
}

void AnalticsManager::MultiplayerServerListOpen(std::optional<GameMode> filter) {
    SendWithDefaultData("servers_list_open", {{"filter", filter ? NameOf(*filter) : "None"}});
}

void AnalticsManager::MultiplayerCreateServerStart(std::string_view serverName, bool isPrivate, GameMode mode,
                                                   std::string_view mapType) {
    SendWithDefaultData(
        "create_server_start",
        {{"server_name", serverName}, {"private", isPrivate}, {"game_type", NameOf(mode)}, {"map", mapType}});
}

void AnalticsManager::MultiplayerGameStart(GameMode mode, MultGameStartWay way, int membersCount, bool isPrivate,
                                           std::string_view serverName, std::string_view mapType) {
    SendWithDefaultData("multiplayer_game_start", {{"game_type", NameOf(mode)},
                                                   {"way", NameOf(way)},
                                                   {"server_members_count", membersCount},
                                                   {"private", isPrivate},
                                                   {"server_name", serverName},
                                                   {"map", mapType}});
}

void AnalticsManager::MultiplayerCodeJoin(bool success) {
    ReportAndLog("multiplayer_code_join", {{success ? "success" : "failure", "None"}});
}

void AnalticsManager::MultiplayerMapSelected(std::string_view mapName) {
    if (!IsBlank(mapName)) ReportAndLog("multiplayer_map_selected", {{mapName, "None"}});
}

void AnalticsManager::MultiplayerSelectGameType(bool isSingleGame) {
    ReportAndLog("select_game_type", {{isSingleGame ? "offline" : "online", "None"}});
}

void AnalticsManager::MultiplayerLowestFPS(GameMode mode, std::string_view mapType, int membersCount,
                                           std::string_view popularObject, std::string_view serverName) {
    SendWithDefaultData("lowest_fps", {{"server_name", serverName},
                                       {"game_type", NameOf(mode)},
                                       {"map", mapType},
                                       {"server_members_count", membersCount},
                                       {"popular_object", popularObject}});
}

void AnalticsManager::MultiplayerHighestPING(GameMode mode, std::string_view mapType, int membersCount,
                                             std::string_view serverName) {
    SendWithDefaultData("highest_ping", {{"server_name", serverName},
                                         {"game_type", NameOf(mode)},
                                         {"map", mapType},
                                         {"server_members_count", membersCount}});
}

void AnalticsManager::MultiplayerLimitReached(GameMode mode, std::string_view mapType, int membersCount,
                                              std::string_view hostAppTelemetryId) {
    SendWithDefaultData("limit_reached", {{"game_type", NameOf(mode)},
                                          {"map", mapType},
                                          {"server_members_count", membersCount},
                                          {"host_apptelemetry_id", hostAppTelemetryId}});
}

void AnalticsManager::MultiplayerObjectSpawned(std::string_view objectName, GameMode mode, MultGameStartWay way,
                                               int membersCount, bool isPrivate, std::string_view serverName,
                                               std::string_view mapType) {
    SendWithDefaultData("object_spawned", {{"object_name", objectName},
                                           {"game_type", NameOf(mode)},
                                           {"way", NameOf(way)},
                                           {"server_members_count", membersCount},
                                           {"private", isPrivate},
                                           {"server_name", serverName},
                                           {"map", mapType}});
}

void AnalticsManager::MultiplayerGamePlaytime(int seconds) {
    ReportAndLog("game_playtime", {{GameStatus::IsOnline() ? "online" : "offline", seconds}});
}

void AnalticsManager::MapClosed(std::string_view, float) {}
void AnalticsManager::KelvaryMenuButtonPressed(std::string_view) {}
void AnalticsManager::TotalPlaytime(int64_t) {}

// --- Time of play ---

void AnalticsManager::AwakeSingleton() {
    gameObject.KeepAcrossScenes();
    if (Clear) Preferences().DeleteAll();
    AppTelemetryActivator::Activate();
}

void AnalticsManager::Start() {
    StartRoutine(CountPlayTime(
        Analytics::TotalPlaytimeSec, Analytics::SetTotalPlaytimeSec,
        [] { TotalPlaytime(Analytics::TotalPlaytimeMin()); }, false));
    SwitchCountPlayTimeMode(false);
    if (NetCore::Instance())
        NetCore::OnGameTypeChange->Add(*this, [this](NetCore::GameStatusType type) {
            SwitchCountPlayTimeMode(type == NetCore::GameStatusType::Online);
        });
    else
        LoggerHelper::LogError("NETCORE IS NULL");
}

void AnalticsManager::SwitchCountPlayTimeMode(bool online) {
    LastStartedPlayTimeCountRoutine.Stop();
    const auto reportOffline = [] { ModesPlaytime("single_play", Analytics::TotalPlaytimeOfflineMin()); };
    const auto reportOnline = [] {
        ModesPlaytime(ModeRules::Current().HasRoles() ? "role_play" : "multiplayer",
                      Analytics::TotalPlaytimeOnlineMin());
    };
    LastStartedPlayTimeCountRoutine =
        online ? StartRoutine(CountPlayTime(Analytics::TotalPlaytTimeOnlineSec, Analytics::SetTotalPlaytTimeOnlineSec,
                                            reportOnline, true))
               : StartRoutine(CountPlayTime(Analytics::TotalPlaytTimeOfflineSec, Analytics::SetTotalPlaytTimeOfflineSec,
                                            reportOffline, true));
}

Routine AnalticsManager::CountPlayTime(Counter seconds, void (*set)(int64_t), void (*report)(), bool reportsAtOnce) {
    if (reportsAtOnce) report();
    for (int step = 0;;) {
        if (step > 59) {
            report();
            step = 0;
        } else {
            ++step;
        }
        set(seconds() + 1);
        co_await Seconds(1);
    }
}

void AnalticsManager::OnApplicationPause(bool) {
    const std::string& scene = GetScenes().Active().Name();
    if (scene == "Loading" || scene == "MainMenu" || std::exchange(onetime, true)) return;
    MapClosed(scene, float(Time().SinceSceneLoaded()));
}

}  // namespace game
