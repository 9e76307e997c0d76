#include "player/GamePlayStatsTracker.h"

#include "engine/base/Clock.h"
#include "engine/base/Coroutine.h"
#include "services/GameMapEventsSender.h"

namespace game {

Routine GamePlayStatsTracker::Begin() {
    while (!GameMapEventsSender::IsMapLoadedNow()) co_await RealSeconds(1);
    Restart();
}

void GamePlayStatsTracker::Restart() {
    _info = {};
    StartTimer();
}

void GamePlayStatsTracker::StartTimer() {
    _info.AliveTime = 0;
    _timerRunning = true;
}

void GamePlayStatsTracker::Update() {
    if (_timerRunning) _info.AliveTime += Time().RealDelta();
}

void GamePlayStatsTracker::OnGameStopped() {
    StopTimer();
    UpdateUI();
    StartRoutine(RefreshLater());
}

// Updates the figures again, since the blow that killed the player may have killed or spawned something too.
Routine GamePlayStatsTracker::RefreshLater() {
    co_await RealSeconds(1.2f);
    UpdateUI();
}

void GamePlayStatsTracker::UpdateUI() {
    if (_ui) _ui->Redraw(_info);
}

}  // namespace game
