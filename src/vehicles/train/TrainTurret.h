#pragma once

#include "engine/base/Component.h"

namespace game {

class CarEnterTrigger;
class StationaryTurret;

// A gun seat on the train; rooms don't have any. A player who walks up to it is offered a button.
class TrainTurret : public Component {
public:
    enum class TurretType { MachineGun, Cannon };

    Ref<CarEnterTrigger> _carEnterTrigger;
    TurretType _type = TurretType::MachineGun;
    Ref<StationaryTurret> _stationaryTurret;
    bool Activated = false;  // the player sits behind it

    void Interact();
    void FinishInteraction();
    void ActivateTurret();
    void TryToDeactivate();

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerStay(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
};

}  // namespace game
