#pragma once

#include "world/FireField.h"

namespace game {

// One of the fires that a firefighter has to put out. It burns until then.
class QuestFireField : public FireField {
public:
    float ratio = 0.5f;  // seconds between two burns of a player
    int damage = 10;     // hit points, each time

    float TimeBetweenBurns() const override { return ratio; }
    void DoOnlinePlayerDamage(PlayerBody& player, int damage) override;
    void OnDie() override;
    bool StaysOnErase() const override { return true; }
};

}  // namespace game
