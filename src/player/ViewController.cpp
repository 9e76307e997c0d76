#include "player/ViewController.h"

#include "actors/CombatActorBase.h"
#include "catalogue/WeaponGravyGun.h"
#include "core/CustomGameplayTools.h"
#include "core/scene/CameraFieldOfView.h"
#include "core/scene/SimpleCameraController.h"
#include "engine/anim/Animator.h"
#include "engine/base/Coroutine.h"
#include "engine/nav/NavMesh.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "online/vehicles/VehicleSeats.h"
#include "player/CharacterHealth.h"
#include "player/CharacterTargetRay.h"
#include "player/GuidedMissile.h"
#include "player/InCarButton.h"
#include "player/LookJoystick.h"
#include "player/MainUIManager.h"
#include "player/SeatOfPlayer.h"
#include "vehicles/CarController.h"
#include "vehicles/CarEnterTrigger.h"
#include "weapons/Character.h"

namespace game {

using Ombrevo::Kestrune::Character;

namespace {

void SetActive(const Ref<GameObject>& object, bool active) {
    if (object) object->SetActive(active);
}

void HideEnterButton() {
    if (const auto hud = MainUIManager::Instance(); hud && hud->inCarButton) hud->inCarButton->Deactivate();
}

bool HasRoom(const Ref<TarnwickOnline::VehicleSeats>& seats) { return !seats || seats->IsAnySeatAvailable(); }

}  // namespace

MethodTable ViewController::Methods() {
    return Component::Methods().With(
        {{"ActivateCharacterForSpecificClient", &ViewController::ActivateCharacterForSpecificClient, Caller::Anybody}});
}

bool ViewController::ShouldIgnoreVehicleCameraUIBlocking() const {
    return IsLocalVehicleViewActive() && MainUIManager::Instance();
}

Routine ViewController::WaitForPlayer() {
    while (!Character::Instance()) co_await NextFrame();
    ResetTargetToDefault();
    currentCamera = Character::Instance()->cameraWorld;
}

void ViewController::ResetTargetToDefault() {
    const auto player = Character::Instance();
    if (!player) return;
    currentTarget = player->characterTargetRay ? Ref<Transform>(player->characterTargetRay->CurrentTargetPoint())
                                               : Ref<Transform>(player->transform);
}

LookJoystick* ViewController::GetLookJoystick() const {
    for (const Ref<LookJoystick>& area : lookJoysticks)
        if (area && area->gameObject.ActiveInHierarchy()) return area.Get();
    return nullptr;
}

void ViewController::SwitchControllers(bool activateCharacter) {
    if (!TarnwickOnline::NetCore::IsOnline())
        (activateCharacter ? OnExitVehicle : OnEnterVehicle)->Raise();
    else
        TellRoom(activateCharacter ? "ExitVehicle" : "EnterVehicle");
    for (const Ref<GameObject>& object : characterView) SetActive(object, activateCharacter);
    if (guidedMissile) {
        SetActive(missileView, !activateCharacter);
        if (missileCameraController) missileCameraController->gameObject.SetActive(!activateCharacter);
        if (activateCharacter) guidedMissile = {};
    }
    if (activeCarController) {
        for (const Ref<GameObject>& object : vehicleView) SetActive(object, !activateCharacter);
        if (!activateCharacter) HideViewSwitchInSoccer();
    }
    if (activeFlyContoller) SetActive(flyView, !activateCharacter);
}

// His avatar is hidden meanwhile.
void ViewController::TellRoom(const char* method) const {
    const NetPlayer* player = NetPlayer::Instance();
    if (auto* view = player ? player->GetComponent<NetworkView>() : nullptr) view->Call(method, Target::All.Buffered());
}

void ViewController::ActivateCharacterForSpecificClient(int id) {
    if (Realtime().Me().Number() == id) ActivateCharacter(false);
}

void ViewController::ActivateMissile(GuidedMissile& missile) {
    guidedMissile = Ref<GuidedMissile>(missile);
    SwitchControllers(false);
    if (missileCameraController && missileCameraController->camera) {
        missile.cameraTransform = missileCameraController->camera->transform;
        missileCameraController->UpdateCamPosInstantly(missile.transform, missile.transform, {}, missile.cameraOffset);
    }
    OnControllersSwitched->Raise(false);
}

void ViewController::ActivateCar(Trundor::CarController* controller, FlyController* flyController) {
    HideEnterButton();
    // The last seat may have been taken since the button was offered.
    if ((controller && !HasRoom(controller->Seats)) || (flyController && !HasRoom(flyController->Seats))) return;
    if (const auto gun = WeaponGravyGun::Instance(); gun && (controller || flyController))
        gun->SwitchBuildingMode(false);
    if (controller) TakeCar(*controller);
    if (flyController) TakeCraft(*flyController);
    TrimForPassenger();
    HideViewSwitchInSoccer();
}

void ViewController::TakeCar(Trundor::CarController& car) {
    activeCarController = Ref<Trundor::CarController>(car);
    const auto* actor = car.GetComponentInParent<CombatActorBase>(true);
    if (car.isCharacter && actor && actor->dead) return;
    SwitchControllers(false);
    car.BlockControl = false;
    CustomGameplayTools::InvokeActionForAllGameTypes("SetPlayerIn", &car, {true});
    if (car.Tag() != "Vehicles" && !car.isCharacter) car.SetEnabled(true);
    if (!car.baseCamera) {  // nothing would show the game
        ActivateCharacter(false);
        return;
    }
    currentCamera = car.baseCamera;
    const Transform* parent = car.transform.Parent();
    currentTarget = Ref<Transform>(car.isCharacter && parent ? const_cast<Transform*>(parent) : &car.transform);
    if (car.Seats) SeatOfPlayer::Take(*car.Seats);
    if (car.characterHealth) car.characterHealth->SetEnabled(true);
    OnOutFromCar->Raise(false);
    OnControllersSwitched->Raise(false);
}

void ViewController::TakeCraft(FlyController& craft) {
    activeFlyContoller = Ref<FlyController>(craft);
    SwitchControllers(false);
    CustomGameplayTools::InvokeActionForAllGameTypes("SetPlayerIn", &craft, {true});
    if (craft.Seats) SeatOfPlayer::Take(*craft.Seats);
    craft.SwitchActive(true);
    currentTarget = Ref<Transform>(craft.transform);
    if (flyVehicleCameraController) {
        flyVehicleCameraController->flyController = Ref<FlyController>(craft);
        Transform& pivot = craft.cameraPivot ? *craft.cameraPivot : craft.transform;
        flyVehicleCameraController->UpdateCamPosInstantly(pivot, craft.transform, craft.cameraOffset, {});
        currentCamera = flyVehicleCameraController->camera;
    }
    OnControllersSwitched->Raise(false);
}

void ViewController::ActivateCharacter(bool fromButton) {
    if (!IsLocalVehicleViewActive()) return;
    const Ref<Trundor::CarController> car = activeCarController;
    if (car) {
        auto* actor = car->isCharacter ? car->GetComponentInParent<CombatActorBase>(true) : nullptr;
        if (actor) {
            const bool fights = actor->DefaultTypeOfActor != TypeOfActor::Vorlims && actor->anim &&
                                actor->anim->GetBool("inFightLayer");
            if (fromButton && fights && !actor->dead) return;
            actor->PlayerExit();
        }
        if (car->characterHealth) car->characterHealth->SetEnabled(false);
        car->BlockControl = true;
        CustomGameplayTools::InvokeActionForAllGameTypes("SetPlayerIn", car.Get(), {false});
    }
    UndoTrim();
    SwitchControllers(true);
    const auto player = Character::Instance();
    if (car && car->Seats) SeatOfPlayer::Leave(*car->Seats);
    if (activeFlyContoller && activeFlyContoller->Seats) SeatOfPlayer::Leave(*activeFlyContoller->Seats);
    if ((car || activeFlyContoller) && currentTarget) {
        auto* trigger = currentTarget->GetComponentInChildren<CarEnterTrigger>(true);
        if (trigger && car && car->IsWeapon && player && trigger->ExitPosition)
            player->SetPosition(trigger->ExitPosition->Position());
        else if (trigger)
            ExitFromVehicle(*trigger);
    }
    HideEnterButton();
    if (car || activeFlyContoller) OnOutFromCar->Raise(true);
    if (activeFlyContoller) {
        activeFlyContoller->SwitchActive(false);
        CustomGameplayTools::InvokeActionForAllGameTypes("SetPlayerIn", activeFlyContoller.Get(), {false});
    }
    activeFlyContoller = {};
    activeCarController = {};
    ResetTargetToDefault();
    if (player) currentCamera = player->cameraWorld;
    OnControllersSwitched->Raise(true);
}

void ViewController::ExitFromVehicle(CarEnterTrigger& trigger) {
    const auto player = Character::Instance();
    const Vector3 exit = trigger.ExitPosition ? trigger.ExitPosition->Position() : trigger.transform.Position();
    if (player) player->SetPosition(Navigation().Nearest(exit, 10).value_or(exit));
    trigger.DisableObjectsOnCarExited();
}

}  // namespace game
