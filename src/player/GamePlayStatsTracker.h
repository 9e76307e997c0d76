#pragma once

#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "player/GamePlayInfoUI.h"

namespace game {

// Counts what the player does between two deaths.
class GamePlayStatsTracker : public NewestSingleton<GamePlayStatsTracker> {
public:
    Ref<GamePlayInfoUI> _ui;

    const GameplayInfo& CurrentInfo() const { return _info; }

    void AddKilledEnemy(int amount) { _info.KilledEnemies += amount; }
    void AddSpawnedItem(int amount) { _info.SpawnedItems += amount; }
    void AddBulletShot(int amount) { _info.BulletsShot += amount; }

    void OnGameStarted() { Restart(); }
    void OnGameStopped();

    void Restart();
    void StartTimer();
    void StopTimer() { _timerRunning = false; }
    void ResumeTimer() { _timerRunning = true; }
    void UpdateUI();

    void Start() override { StartRoutine(Begin()); }
    void Update() override;

private:
    Routine Begin();
    Routine RefreshLater();

    GameplayInfo _info;
    bool _timerRunning = false;
};

}  // namespace game
