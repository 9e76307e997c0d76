#include "vehicles/CarEnterTrigger.h"

#include "actors/CombatActorBase.h"
#include "engine/physics/Collider.h"
#include "player/InCarButton.h"
#include "player/MainUIManager.h"
#include "player/ViewController.h"
#include "scene/PauseManager.h"
#include "vehicles/CarController.h"
#include "weapons/Character.h"

namespace game {

namespace {

InCarButton* EnterButton() {
    const auto hud = MainUIManager::Instance();
    return hud ? hud->inCarButton.Get() : nullptr;
}

}  // namespace

bool CarEnterTrigger::TryEnterCar() {
    const auto player = Ombrevo::Kestrune::Character::Instance();
    ViewController* view = ViewController::Instance();
    auto* car = GetComponentInParent<Trundor::CarController>(true);
    auto* flyer = GetComponentInParent<FlyController>(true);
    if (PauseManager* pause = PauseManager::Instance(); pause && *PauseManager::paused) pause->PlayApplication();
    if (!view || (!car && !flyer) || (player && !player->CanChangeWeapon())) return false;
    isAds = false;
    view->ActivateCar(car, flyer);
    if (!view->IsLocalVehicleViewActive()) return false;
    if (auto* actor = GetComponentInParent<CombatActorBase>(true); actor && !actor->dead) actor->ride.Posses();
    return true;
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
