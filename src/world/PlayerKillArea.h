#pragma once

#include "engine/base/Component.h"

namespace game {

class LocalPlayer;
namespace Trundor {
class CarController;
}

// Whoever enters dies: a pit, the sea, the edge of a map. Vehicles are wrecked, with the player in them.
class PlayerKillArea : public Component {
public:
    bool checkFall = false;  // where the last one wins, also whoever is below height 0

    void OnTriggerEnter(Collider& other) override;
    void Update() override;

private:
    void KillOnce(LocalPlayer& player);
    static void Wreck(Trundor::CarController& car);
};

}  // namespace game
