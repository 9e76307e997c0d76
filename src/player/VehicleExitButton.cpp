#include "player/VehicleExitButton.h"

#include "player/ViewController.h"

namespace game {

void VehicleExitButton::ExitCar() {
    if (ViewController* view = ViewController::Instance()) view->ActivateCharacter(true);
    OnExitedCar->Raise();
}

}  // namespace game
