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
    // In a room, where it takes a moment until an enemy is dead: all that strikes it meanwhile kills it only once.
    void AddKilledEnemy(const Component& enemy);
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
    Ref<const Component> lastKilled;
    double killedUntil = 0;  // real time
    bool _timerRunning = false;
};

}  // namespace game
