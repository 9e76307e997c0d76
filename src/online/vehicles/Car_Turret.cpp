#include "online/vehicles/Car_Turret.h"

#include "player/ViewController.h"

namespace game {

void Car_Turret::Wake() {
    if (!MyCamera) MyCamera = Ref<Camera>(GetComponentInChildren<Camera>(true));
    ViewController::OnOutFromCar->Add(*this, &Car_Turret::Leave);
}

void Car_Turret::Activate(int) {
    Active = true;
    if (MyCamera) MyCamera->gameObject.SetActive(true);
}

void Car_Turret::Leave(bool out) {
    if (!out || !Active) return;
    Active = false;
    if (MyCamera) MyCamera->gameObject.SetActive(false);
}

}  // namespace game
