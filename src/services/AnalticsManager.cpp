#include "services/AnalticsManager.h"

#include <algorithm>

#include "core/Analytics.h"
#include "core/Trimmed.h"
#include "engine/base/Clock.h"
#include "engine/base/EnumNames.h"
#include "engine/data/Json.h"
#include "engine/data/Preferences.h"
#include "engine/platform/Platform.h"

namespace game {

namespace {

constexpr const char* service = "events";
constexpr int thresholds[] = {1, 5, 10, 25, 50, 100, 250, 500, 1000};

}  // namespace

void AnalticsManager::SendEvent(std::string_view eventName) {
    Platform().Analytics(service).Report(std::string(eventName));
}

void AnalticsManager::SendEvent(std::string_view eventName, std::string_view param, std::string_view value) {
    Platform().Analytics(service).Report(std::string(eventName), {{param, value}});
}

void AnalticsManager::MapStarted(std::string_view mapName) { SendEvent("map_started", "map_", mapName); }

void AnalticsManager::MapStarted(std::string_view mapName, int starts) {
    SendOnline("map_started", {{"name", mapName}, {"starts", starts}});
}

void AnalticsManager::MapClosed(std::string_view mapName, float seconds) {
    SendEvent("map_closed", mapName, std::to_string(int(seconds)));
}

void AnalticsManager::KelvaryMenuButtonPressed(std::string_view section) {
    SendEvent("kelvary_menu_button", "section ", section);
}

void AnalticsManager::Cloud(std::string_view eventName) { SendEvent("Cloud", "cloud_", eventName); }
void AnalticsManager::Saves(std::string_view button) { SendEvent("Saves", "saves_", button); }
void AnalticsManager::Shop(std::string_view objectName) { SendEvent("Shop: ", objectName, " downloaded"); }
void AnalticsManager::Editors(std::string_view action) { SendEvent("Editors", "editors", action); }
void AnalticsManager::OnRedeemCodeApply(std::string_view code) { SendEvent("redeem_code_reward", code); }

void AnalticsManager::MultiplayerLobbySearch(GameMode mode) {
    SendOnline("lobby_search", {{"game_type", NameOf(mode)}});
}

void AnalticsManager::MultiplayerServerListOpen(std::optional<GameMode> filter) {
    SendOnline("servers_list_open", {{"filter", filter ? NameOf(*filter) : "None"}});
}

void AnalticsManager::MultiplayerCreateServerStart(std::string_view serverName, bool isPrivate, GameMode mode,
                                                   std::string_view mapType) {
    SendOnline("create_server_start",
               {{"server_name", serverName}, {"private", isPrivate}, {"game_type", NameOf(mode)}, {"map", mapType}});
}

void AnalticsManager::MultiplayerGameStart(GameMode mode, MultGameStartWay way, int membersCount, bool isPrivate,
                                           std::string_view serverName, std::string_view mapType) {
    SendOnline("multiplayer_game_start", {{"game_type", NameOf(mode)},
                                          {"way", NameOf(way)},
                                          {"server_members_count", membersCount},
                                          {"private", isPrivate},
                                          {"server_name", serverName},
                                          {"map", mapType}});
}

void AnalticsManager::MultiplayerHighestPING(GameMode mode, std::string_view mapType, int membersCount,
                                             std::string_view serverName) {
    SendOnline("highest_ping", {{"server_name", serverName},
                                {"game_type", NameOf(mode)},
                                {"map", mapType},
                                {"server_members_count", membersCount}});
}

void AnalticsManager::MultiplayerLowestFPS(GameMode mode, std::string_view mapType, int membersCount,
                                           std::string_view popularObject, std::string_view serverName) {
    SendOnline("lowest_fps", {{"server_name", serverName},
                              {"game_type", NameOf(mode)},
                              {"map", mapType},
                              {"server_members_count", membersCount},
                              {"popular_object", popularObject}});
}

void AnalticsManager::MultiplayerMapSelected(std::string_view mapName) {
    if (!IsBlank(mapName)) SendEvent("multiplayer_map_selected", mapName);
}

void AnalticsManager::SendOnline(std::string_view eventName, const ValueTable& parameters) {
    ValueTable all = PellionCOnline::Analytics::Analytics::DefaultData();
    for (const auto& [name, value] : parameters) all.Set(name, value);
    Platform().Analytics(service).Report(std::string(eventName), all);
}

void CloudAnalyticManager::TryTriggerEvent(std::string_view eventName) {
    const std::string key = "CloudEvent_" + std::string(eventName);
    const int count = Preferences().GetInt(key) + 1;
    Preferences().SetInt(key, count);
    if (std::find(std::begin(thresholds), std::end(thresholds), count) != std::end(thresholds))
        AnalticsManager::SendEvent(std::string(eventName) + "_x" + std::to_string(count));
}

void CloudAnalyticManager::TryTriggerMapsEvent(std::string_view mapName) {
    if (Preferences().GetText("LastMapName") == mapName) return;
    Preferences().SetText("LastMapName", mapName);
    const int opened = Preferences().GetInt("OpenedMaps") + 1;
    Preferences().SetInt("OpenedMaps", opened);
    if (opened == 2) AnalticsManager::SendEvent("two_maps_opened");
}

void OptimizationLog::StartTimer() {
    started = true;
    startedAt = Time().RealNow();
}

void UserFirstStepsTracker::CompleteStep(StepType step) {
    const std::string key = "UserFirstStep_" + std::string(NameOf(step));
    if (Preferences().GetInt(key) == 1) return;
    Preferences().SetInt(key, 1);
    Preferences().Save();
    AnalticsManager::SendEvent(NameOf(step));
}

}  // namespace game
