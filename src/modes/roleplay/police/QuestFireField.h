#pragma once

#include "world/FireField.h"

namespace game {

// A fire of a firefighter's job. It burns until somebody puts it out.
class QuestFireField : public FireField {
public:
    float ratio = 0.5f;  // seconds between two times that it hurts a player
    int damage = 10;     // hit points each time

    float TimeBetweenBurns() const override { return ratio; }
    void DoOnlinePlayerDamage(PlayerBody& player, int damage) override;
    void OnDie() override;
    bool StaysOnErase() const override { return true; }
};

}  // namespace game
