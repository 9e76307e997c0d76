#pragma once

#include "core/IInteractable.h"
#include "engine/base/Component.h"

namespace game {

class CarEnterTrigger;
class StationaryTurret;

// A gun seat on the train; rooms don't have any. A player who walks up to it is offered a button.
class TrainTurret : public Component, public Logic::Common::IInteractable {
public:
    enum class TurretType { MachineGun, Cannon };

    Ref<CarEnterTrigger> _carEnterTrigger;
    TurretType _type = TurretType::MachineGun;
    Ref<StationaryTurret> _stationaryTurret;
    bool Activated = false;  // the player sits behind it

    void Interact() override;
    void FinishInteraction() override;
    void ActivateTurret();
    void TryToDeactivate();

    void Wake() override;
    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace game
