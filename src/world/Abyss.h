#pragma once

#include "world/Cauldron.h"

namespace game {

// The zone below a map in which everything that falls is lost. A player who died here comes back at the start.
class Abyss : public Cauldron {
public:
    void OnTriggerEnter(Collider& other) override { Lose(other, true); }
    void OnTriggerStay(Collider& other) override { Lose(other, false); }

private:
    void Lose(Collider& other, bool entered);
};

}  // namespace game
