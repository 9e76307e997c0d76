#pragma once

#include "core/Singleton.h"
#include "engine/net/Player.h"

namespace game {

// How much the police of the role-play city look for the own player.
class PoliceManager : public NewestSingleton<PoliceManager> {
public:
    float CurrentWantedRating = 0;  // stars

    void OnKill(Player&) { CurrentWantedRating = 3; }
    void ResetWantedRating() { CurrentWantedRating = 0; }
};

}  // namespace game
