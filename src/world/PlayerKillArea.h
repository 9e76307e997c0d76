#pragma once

#include "engine/base/Component.h"

namespace game {

class LocalPlayer;
namespace Trundor {
class CarController;
}

// Kills players who enter: a pit, the sea, the edge of a map. Vehicles are wrecked, with the player in them.
class PlayerKillArea : public Component {
public:
    bool checkFall = false;  // in matches where the last survivor wins, also kills the player when he is below height 0

    void OnTriggerEnter(Collider& other) override;
    void Update() override;

private:
    void KillOnce(LocalPlayer& player);
    static void Wreck(Trundor::CarController& car);
};

}  // namespace game
