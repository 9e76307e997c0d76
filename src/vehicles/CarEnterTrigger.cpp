#include "vehicles/CarEnterTrigger.h"

#include "engine/physics/Collider.h"
#include "player/InCarButton.h"
#include "player/MainUIManager.h"
#include "player/ViewController.h"
#include "vehicles/CarController.h"

namespace game {

namespace {

InCarButton* EnterButton() {
    const auto hud = MainUIManager::Instance();
    return hud ? hud->inCarButton.Get() : nullptr;
}

}  // namespace

void CarEnterTrigger::TryEnterCar() {
    isAds = false;
    auto* car = GetComponentInParent<Trundor::CarController>(true);
    auto* flyer = GetComponentInParent<FlyController>(true);
    if (ViewController* view = ViewController::Instance(); view && (car || flyer)) view->ActivateCar(car, flyer);
}

void CarEnterTrigger::DisableObjectsOnCarExited() {
    for (const Ref<GameObject>& object : disableOnExit)
        if (object) object->SetActive(false);
}

void CarEnterTrigger::DisableButton() {
    playerIn = false;
    if (InCarButton* button = EnterButton()) button->Deactivate(*this);
}

void CarEnterTrigger::OnTriggerEnter(Collider& other) {
    if (other.Tag() != "Player") return;
    playerIn = true;
    if (InCarButton* button = EnterButton()) button->Activate(*this);
}

void CarEnterTrigger::OnTriggerExit(Collider& other) {
    if (other.Tag() == "Player") DisableButton();
}

}  // namespace game
