#pragma once

#include "modes/party/steal/StealMode_SpotsGroup.h"

namespace game::Logic::StealMode {

class Player_BotTarget;
class SAB_CageController;

// The zone of a whole base. A thief who carries a stolen figure into his own base, through the gate or over the wall,
// becomes its owner.
class GateEnterTrigger : public Component {
public:
    void Wake() override;
    void OnTriggerEnter(Collider& other) override;

private:
    Ref<StealMode_SpotsGroup> _spotsGroup;
};

// The zone where the player sells the figure that he carries, at its full price, even if it is stolen.
class SAB_Shop : public Component {
public:
    void OnTriggerEnter(Collider& other) override;

private:
    Ref<Player_BotTarget> _player;
};

// The zone before a closed gate. It offers a button that would open the gate, but that button stays hidden for now.
class SAB_UnlockGateTrigger : public Component {
public:
    void Wake() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    Ref<SAB_CageController> _gate;
};

}  // namespace game::Logic::StealMode
