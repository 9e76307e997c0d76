#pragma once

#include "modes/party/steal/StealMode_SpotsGroup.h"

namespace game::Logic::StealMode {

class Player_BotTarget;
class SAB_CageController;

// Stands in the gate of a base: its owner who comes home with a stolen figure has made it his own.
class GateEnterTrigger : public Component {
public:
    void Wake() override;
    void OnTriggerEnter(Collider& other) override;

private:
    Ref<StealMode_SpotsGroup> _spotsGroup;
};

// The player sells here what he carries, at the full price, whoever it belonged to.
class SAB_Shop : public Component {
public:
    void OnTriggerEnter(Collider& other) override;

private:
    Ref<Player_BotTarget> _player;
};

// Offers to open a closed gate, on a button that nobody sees for now.
class SAB_UnlockGateTrigger : public Component {
public:
    void Wake() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

private:
    Ref<SAB_CageController> _gate;
};

}  // namespace game::Logic::StealMode
