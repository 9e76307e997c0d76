#pragma once

#include "vehicles/TornadoController.h"
#include "vehicles/tornado/TornadoActivator.h"
#include "vehicles/tornado/TornadoVehicleLogic.h"

namespace game {

// A tornado that burns the actors that it catches. It is invisible, and nothing bumps into it, while it is switched
// off.
class FireTornado : public TornadoVehicleLogic {
public:
    Ref<game::TornadoController> TornadoController;
    Ref<GameObject> funnel;
    Ref<Collider> foot;  // the solid part, which glides over the ground

    void OnEnable() override;
    void OnDisable() override;

protected:
    void OnGrabbedActor(CombatActorBase& actor) override;
    void OnReleasedActor(CombatActorBase& actor) override;

private:
    void ShowItself(bool on) const;
};

}  // namespace game
