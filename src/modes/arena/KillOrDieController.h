#pragma once

#include "core/Singleton.h"
#include "modes/Match.h"

namespace game {

// The mode in which all players of a room fight one boss after the other. Who decides for the match moves the boss.
class KillOrDieController : public Singleton<KillOrDieController, Match> {
public:
    Ref<CombatActorBase> currentActor;  // the boss
    float CurrentBossHp = 0;            // his last hit points

    virtual void Restart(bool checkMaster) = 0;  // counts down to the next boss
    void SetLastHp(float value);

    static MethodTable Methods();

protected:
    const Place& KeptAt() const override { return place; }
    void Decide() override;
    void OnActorAppeared(CombatActorBase& actor) override;
    void OnActorDied(CombatActorBase& actor) override;

private:
    static inline const Place place{140, "KillOrDie.Phase", "KillOrDie.End", "KillOrDie.Counts"};
};

}  // namespace game
