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

// The mode in which all players of a room fight one boss after the other. The device that runs the match controls the
// boss, and starts the countdown to the next one when no boss is left.
class KillOrDieController : public Singleton<KillOrDieController, Match> {
public:
    enum class Phase { Waiting, Countdown, Fight };

    int waitBeforeSpawnBoss = 10;  // seconds
    // The bosses in order of appearance, with their hit points. After the last one the list begins again.
    const std::vector<std::pair<GameObjectType, float>> SonicsHps{
        {GameObjectType::Sonic, 1000},      {GameObjectType::SonicRed, 1400},   {GameObjectType::SonicShadow, 2000},
        {GameObjectType::SonicShrek, 2200}, {GameObjectType::MilesTails, 2600}, {GameObjectType::EmyRose, 3000},
        {GameObjectType::SonicDevil, 6000}};

    Ref<CombatActorBase> currentActor;  // the boss
    float CurrentBossHp = 0;            // hit points of the boss, as last reported to all devices
    int boosNumber = 0;                 // bosses spawned so far
    bool isCountdownActive = false;

    // Sets the hit points of a boss that was just created on this device, also if the player joined during the fight.
    void SetStrength(CombatActorHealth& boss, GameObjectType type) const;
    Vector3 GetRandomPos() const;  // a random place where a boss may appear
    void Restart();                // starts the countdown to the next boss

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

    float StrengthOf(GameObjectType type) const;  // hit points of a boss of this type; 0 if the type is no boss
    void SpawnBoss();
    Routine BringBoss(GameObjectType type, float strength);
    void MeetBoss(CombatActorBase& actor);
    void LookAfterBoss(CombatActorBase& boss);
    void TellCountdown();

    void AddBossNumber() { ++boosNumber; }
    void SetCountdown(bool active) { isCountdownActive = active; }
    void SetLastHp(float value);

    Kept<int> bringer{*this, "Bringer"};  // number of the player whose device spawned the last boss
    int toldSecond = -1;
    double bossSeen = 0;  // time at which a living boss was last seen or spawned
};

}  // namespace game
