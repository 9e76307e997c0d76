#include "services/GameMapEventsSender.h"

#include "core/Format.h"
#include "core/GameStatus.h"
#include "core/LoggerHelper.h"
#include "engine/base/Coroutine.h"
#include "engine/base/Scenes.h"
#include "engine/data/Preferences.h"
#include "engine/math/MathHelpers.h"
#include "services/AnalticsManager.h"
#include "services/GlobalStates.h"
#include "services/LocalNotifications.h"
#include "services/OptimizationLog.h"

namespace game {

std::string GameMapEventsSender::GetPlaytimeKey() { return "MapPlaytime_" + GlobalStates::GetAnalyticsMapName(); }

std::string GameMapEventsSender::GetLastSentPlaytimeKey() {
    return "LastMapPlaytime_" + GlobalStates::GetAnalyticsMapName();
}

void GameMapEventsSender::Start() {
    if (GameStatus::IsOnline()) LocalNotifications::CheckNotificationPermission();
    StartRoutine(WaitForMap());
}

Routine GameMapEventsSender::WaitForMap() {
    while (GetScenes().Loaded().size() < 2) co_await Seconds(0.5f);
    // Maps are opened by buttons, saves, the arena and the command line.
    if (!GameStatus::IsOnline()) GlobalStates::SetCurrentMap(GetScenes().Active().Name());
    if (GetScenes().Find("KelvaryRoom")) co_return;
    IsMapLoaded = true;
    OnMapLoaded->Raise();
    OptimizationLog::StopTimer();
}

void GameMapEventsSender::HandleSessionEnd() {
    const double elapsed = stretch.End();
    if (elapsed <= 0) return;
    const std::string map = GlobalStates::GetAnalyticsMapName();
    const int total = Preferences().GetInt(GetPlaytimeKey()) + Math::RoundToInt(float(elapsed));
    Preferences().SetInt(GetPlaytimeKey(), total);
    const int minutes = total / 60;
    if (Preferences().GetInt(GetLastSentPlaytimeKey(), -1) < minutes) {
        AnalticsManager::SendEvent("map_playtime", map, std::to_string(minutes));
        Preferences().SetInt(GetLastSentPlaytimeKey(), minutes);
        LoggerHelper::Log(
            Format("[GameMapEventsSender] Sent playtime event for map '{0}': {1} sec ({2} min)", map, total, minutes));
    } else {
        LoggerHelper::Log(
            Format("[GameMapEventsSender] Already sent playtime event for map '{0}': {1} min", map, minutes));
    }
    Preferences().Save();
}

void GameMapEventsSender::OnDestroy() {
    OnMapUnloaded->Raise();
    if (Instance() == this) instance = Ref<GameMapEventsSender>();
}

}  // namespace game
