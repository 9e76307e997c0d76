#include "player/MountControls.h"

#include "actors/CombatActorBase.h"
#include "player/ViewController.h"
#include "vehicles/IVehicle.h"

namespace game {

CombatActorBase* MountControls::Mount() {
    const ViewController* view = ViewController::Instance();
    auto* actor = view && view->vehicle ? view->vehicle->TargetTransform().GetComponent<CombatActorBase>() : nullptr;
    return actor && actor->posses ? actor : nullptr;
}

void MountControls::Update() { jumpButton->SetActive(Mount()); }

void MountControls::OnPointerDown(Pointer&) {
    if (CombatActorBase* mount = Mount()) mount->ride.Jump();
}

}  // namespace game
