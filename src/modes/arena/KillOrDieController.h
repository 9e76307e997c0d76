#pragma once

#include <utility>
#include <vector>

#include "core/FixedViews.h"
#include "core/GameObjectType.h"
#include "core/Singleton.h"
#include "engine/base/Routine.h"
#include "modes/Match.h"

namespace game {

class CombatActorHealth;

// The mode in which all players of a room fight one boss after the other. Whoever decides for the match moves the boss,
// and counts down to the next one as soon as there is none.
class KillOrDieController : public Singleton<KillOrDieController, Match> {
public:
    enum class Phase { Waiting, Countdown, Fight };

    int waitBeforeSpawnBoss = 10;  // seconds
    // The bosses in their order, with their hit points. After the last one comes the first.
    const std::vector<std::pair<GameObjectType, float>> SonicsHps{
        {GameObjectType::Sonic, 1000},      {GameObjectType::SonicRed, 1400},   {GameObjectType::SonicShadow, 2000},
        {GameObjectType::SonicShrek, 2200}, {GameObjectType::MilesTails, 2600}, {GameObjectType::EmyRose, 3000},
        {GameObjectType::SonicDevil, 6000}};

    Ref<CombatActorBase> currentActor;  // the boss
    float CurrentBossHp = 0;            // his last hit points
    int boosNumber = 0;                 // bosses so far
    bool isCountdownActive = false;

    // Of a boss whose copy has just been made on this device, however late.
    void SetStrength(CombatActorHealth& boss, GameObjectType type) const;
    Vector3 GetRandomPos() const;  // where a boss may appear
    void Restart();                // counts down to the next boss

    void Start() override;
    static MethodTable Methods();

protected:
    const Place& KeptAt() const override { return place; }
    void Decide() override;
    void OnTimeUp() override { SpawnBoss(); }
    void OnTakenOver() override;
    void OnActorAppeared(CombatActorBase& actor) override;
    void OnActorDied(CombatActorBase& actor) override;
    void OnCounted() override;

private:
    static inline const Place place{FixedView::KillOrDie, "KillOrDie.Phase", "KillOrDie.End", "KillOrDie.Counts"};

    float StrengthOf(GameObjectType type) const;  // 0: he is no boss
    void SpawnBoss();
    Routine BringBoss(GameObjectType type, float strength);
    void MeetBoss(CombatActorBase& actor);
    void LookAfterBoss(CombatActorBase& boss);
    void TellCountdown();

    void AddBossNumber() { ++boosNumber; }
    void SetCountdown(bool active) { isCountdownActive = active; }
    void SetLastHp(float value);

    Kept<int> bringer{*this, "Bringer"};  // the player whose device made the last boss
    int toldSecond = -1;
    double bossSeen = 0;  // when there was one last, or one was ordered
};

}  // namespace game
