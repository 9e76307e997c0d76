#include "vehicles/train/TrainTurret.h"

#include "core/GameStatus.h"
#include "online/vehicles/StationaryTurret.h"
#include "player/ViewController.h"
#include "vehicles/CarEnterTrigger.h"
#include "vehicles/train/TrainTurretUseButton.h"

namespace game {

void TrainTurret::Wake() {
    if (GameStatus::IsOnline()) Destroy(gameObject);
}

void TrainTurret::OnEnable() { ViewController::OnExitVehicle->Add(*this, &TrainTurret::TryToDeactivate); }
void TrainTurret::OnDisable() { ViewController::OnExitVehicle->RemoveAll(*this); }

void TrainTurret::Interact() {
    if (auto* button = TrainTurretUseButton::Instance())
        button->Show(
            [self = Ref<TrainTurret>(this)] {
                if (self) self->ActivateTurret();
            },
            _stationaryTurret ? _stationaryTurret->AmmoCount : 0);
}

void TrainTurret::FinishInteraction() {
    if (auto* button = TrainTurretUseButton::Instance()) button->Hide();
}

void TrainTurret::ActivateTurret() {
    if (Activated || !_stationaryTurret || !_carEnterTrigger) return;
    if (_stationaryTurret->AmmoCount < 1) _stationaryTurret->RefillAmmo();
    Activated = _carEnterTrigger->TryEnterCar();
    if (Activated) FinishInteraction();
}

void TrainTurret::TryToDeactivate() {
    if (std::exchange(Activated, false)) _stationaryTurret->DeactivateCarTurret(0);
}

}  // namespace game
