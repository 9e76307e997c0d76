#include "vehicles/craft/FlyController.h"

#include "core/CustomGameplayTools.h"
#include "player/ViewController.h"

namespace game {

MethodTable FlyController::Methods() {
    return Component::Methods().With({{"SetPlayerIn", &FlyController::SetPlayerIn, Caller::Anybody}});
}

void FlyController::TakeHit(const Hit& hit) {
    if (hit.IsDecidedHere())
        CustomGameplayTools::InvokeActionForAllGameTypes("Damage", this, {hit.amount}, Target::All);
}

void FlyController::OnDestroy() {
    ViewController* view = ViewController::Instance();
    if (view && !view->gameObject.IsDestroying() && view->activeFlyContoller == this) view->ActivateCharacter(false);
}

}  // namespace game
