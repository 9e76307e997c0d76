#pragma once

#include <map>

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
    // In a room it takes a moment until an enemy is dead. What strikes it meanwhile does not kill it again.
    void AddKilledEnemy(const Component& enemy);
    bool IsFalling(const Component& enemy) const;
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
    std::map<int, double> falling;  // by the enemy's id, until then in real time
    bool _timerRunning = false;
};

}  // namespace game
