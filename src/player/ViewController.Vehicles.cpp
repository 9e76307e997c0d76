// Getting into a vehicle: the seat decides which camera shows the game and which controls the player has.

#include "player/ViewController.h"
#include "actors/CombatActorBase.h"
#include "catalogue/IGravityGun.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/CustomGameplayTools.h"
#include "core/LoggerHelper.h"
#include "engine/net/NetworkView.h"
#include "modes/roleplay/PoliceLight.h"
#include "online/session/NetCore.h"
#include "online/session/NetPlayer.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "online/session/TransferOwnershipManager.h"
#include "online/vehicles/Car_Turret.h"
#include "player/CharacterHealth.h"
#include "player/InCarButton.h"
#include "player/LocalPlayer.h"
#include "player/MainUIManager.h"
#include "player/SeatOfPlayer.h"
#include "scene/SimpleCameraController.h"
#include "vehicles/BikeController.h"
#include "vehicles/FlyGameController.h"
#include "vehicles/GameController.h"
#include "vehicles/VehiclePassengerActivator.h"
#include "vehicles/VehicleRemoteTransformInterpolator.h"
#include "vehicles/craft/FlyController.h"
#include "world/CarKamikadze.h"

namespace game {

using TarnwickOnline::NetCore;
using Trundor::GameController;
using SeatType = TarnwickOnline::VehicleSeats::SeatType;

namespace {

void Show(const Ref<GameObject>& object, bool on) {
    if (object) object->SetActive(on);
}

bool HasRoom(const Ref<TarnwickOnline::VehicleSeats>& seats) { return !seats || seats->IsAnySeatAvailable(); }

// A hand on the gravity gun builds nothing while the other one steers.
void PutAwayBuilding() {
    const LocalPlayer* player = LocalPlayer::Instance();
    if (IGravityGun* gun = player ? player->GravityGun() : nullptr) gun->SwitchBuildingMode(false);
}

void Activate(const Ref<Trundor::VehiclePassengerActivator>& passenger, bool on) {
    if (passenger) on ? passenger->Activate() : passenger->Deactivate();
}

}  // namespace

void ViewController::ActivateCar(Trundor::CarController* controller, FlyController* flyController) {
    if (const auto hud = MainUIManager::Instance(); hud && hud->inCarButton) hud->inCarButton->Deactivate();
    // The last seat may have been taken since the button was offered.
    if ((controller && !HasRoom(controller->Seats)) || (flyController && !HasRoom(flyController->Seats))) return;
    if (controller || flyController) PutAwayBuilding();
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
    CustomGameplayTools::InvokeActionForAllGameTypes("SetPlayerIn", &car, {true}, Target::All.LatestOnly());
    if (car.Tag() != "Vehicles" && !car.isCharacter) car.SetEnabled(true);
    Show(tankCrosshair, actor ? car.isCharacter && actor->weaoponsController : car.Tag() == "Vehicles");
    if (!TakeSeat(car)) return;
    Transform* parent = car.transform.Parent();
    currentTarget = Ref<Transform>(car.isCharacter && parent ? *parent : car.transform);
    if (car.characterHealth) car.characterHealth->SetEnabled(true);
    OnOutFromCar->Raise(false);
    if (dynamic_cast<Trundor::BikeController*>(&car)) {  // it finds its balance anew
        car.SetEnabled(false);
        car.SetEnabled(true);
    }
    ShowButtonsOf(car);
    OnControllersSwitched->Raise(false);
}

void ViewController::ShowButtonsOf(Trundor::CarController& car) {
    Show(lightButton, car.GetComponentInChildren<PoliceLight>(true));
    carKamikadze = Ref<CarKamikadze>(car.GetComponent<CarKamikadze>());
    Show(explosiveButton, bool(carKamikadze));
}

bool ViewController::TakeSeat(Trundor::CarController& car) {
    if (NetCore::IsOnline()) return !car.Seats || TakeSeatOfRoom(car);
    if (car.IsWeapon && car.Turret) {
        if (!GameController::Instance()) {
            LoggerHelper::LogError("GameController.Instance == null");
            return false;
        }
        GameController::Instance()->SetCar(car, SeatType::Driver);
        SeeThroughTurret(car, 0);
    } else if (!SeeAsDriver(car)) {
        return false;
    }
    if (car.Seats) SeatOfPlayer::Take(*car.Seats);
    return true;
}

bool ViewController::TakeSeatOfRoom(Trundor::CarController& car) {
    const SeatType seat = car.Seats->GetLastSeat()->Type;
    SeatOfPlayer::Take(*car.Seats);
    if (seat == SeatType::Driver) {
        Activate(car.PassengerActivator, false);
        if (!SeeAsDriver(car)) return false;
        AssignVehicleOwnershipToLocalDriver(car);
        return true;
    }
    GameController* vehicles = GameController::Instance();
    const auto* player = vehicles ? vehicles->SetCar(car, seat) : nullptr;
    if (seat == SeatType::Rifleman) {
        Activate(car.PassengerActivator, false);
        SeeThroughTurret(car, SeatOfPlayer::Id());
        return true;
    }
    Activate(car.PassengerActivator, true);
    const bool ownView = car.PassengerActivator && car.PassengerActivator->MyCamera;
    if (!ownView) Activate(car.PassengerActivator, false);
    SetVehiclePlayerControllerActive(!ownView);
    if (ownView)
        currentCamera = car.PassengerActivator->MyCamera;
    else if (player)
        currentCamera = player->baseCamera;
    return true;
}

// Without a camera he is back on his feet at once.
bool ViewController::SeeAsDriver(Trundor::CarController& car) {
    GameController* vehicles = GameController::Instance();
    const auto* player = vehicles ? vehicles->SetCar(car, SeatType::Driver) : nullptr;
    if (!player || !player->baseCamera) {
        ActivateCharacter(false);
        return false;
    }
    SetVehiclePlayerControllerActive(true);
    currentCamera = player->baseCamera;
    return true;
}

void ViewController::SeeThroughTurret(Trundor::CarController& car, int gunner) {
    if (!car.Turret) return;
    car.Turret->Activate(gunner);
    currentCamera = car.Turret->MyCamera;
}

void ViewController::SetVehiclePlayerControllerActive(bool active) {
    const GameController* vehicles = GameController::Instance();
    if (vehicles && vehicles->Player1 && vehicles->Player1->transform.ChildCount())
        vehicles->Player1->transform.Children().front()->gameObject.SetActive(active);
}

void ViewController::TakeCraft(FlyController& craft) {
    activeFlyContoller = Ref<FlyController>(craft);
    const bool inRoom = NetCore::IsOnline();
    const SeatType seat = inRoom && craft.Seats ? craft.Seats->GetLastSeat()->Type : SeatType::Driver;
    const bool drives = seat == SeatType::Driver;
    SwitchControllers(false);
    if (flyVehicleCameraController) {
        flyVehicleCameraController->flyController = Ref<FlyController>(craft);
        Transform& pivot = craft.cameraPivot ? *craft.cameraPivot : craft.transform;
        flyVehicleCameraController->UpdateCamPosInstantly(pivot, craft.transform, craft.cameraOffset, {});
    }
    CustomGameplayTools::InvokeActionForAllGameTypes("SetPlayerIn", &craft, {true}, Target::All.LatestOnly());
    if (drives) craft.SwitchActive(true);
    currentTarget = Ref<Transform>(craft.transform);

    const auto& passenger = craft.PassengerActivator;
    const bool ownView = seat == SeatType::Passenger && passenger && passenger->MyCamera;
    SetFlyPassengerCameraActive(ownView);
    if (ownView)
        currentCamera = passenger->MyCamera;
    else if (flyVehicleCameraController)
        currentCamera = flyVehicleCameraController->camera;
    if (const auto* controls = FlyGameController::Instance())
        Show(controls->nitroButton, drives && craft.isAbleToNitro);
    if (NetworkView* view = inRoom && drives ? craft.GetComponentInParent<NetworkView>(true) : nullptr) {
        view->TakeOwnership();
        if (auto* owned = TransferOwnershipManager::Instance()) owned->RegisterTrackedView(view);
    }
    if (inRoom && craft.Seats) SeatOfPlayer::Take(*craft.Seats);
    OnControllersSwitched->Raise(false);
}

void ViewController::SetFlyPassengerCameraActive(bool active) {
    if (flyVehicleCameraController) flyVehicleCameraController->gameObject.SetActive(!active);
    if (activeFlyContoller) Activate(activeFlyContoller->PassengerActivator, active);
}

void ViewController::AssignVehicleOwnershipToLocalDriver(Trundor::CarController& car) {
    if (!NetCore::IsOnline() || !NetPlayer::Instance()) return;
    const auto* shell = car.GetComponentInParent<RealtimeAssetBundleHandler>(true);
    NetworkView* view = shell ? shell->GetComponent<NetworkView>() : car.GetComponent<NetworkView>();
    if (!view) return;
    CustomGameplayTools::ChangeOwnerToLocalPlayer(*view);
    if (auto* owned = TransferOwnershipManager::Instance()) owned->RegisterTrackedView(view);
    if (auto* thing = car.GetComponentInParent<InteractableGravyObject>(true))
        thing->ApplyOwnershipTransferSnapshotState(0.35f);
    else if (auto* motion = car.GetComponent<VehicleRemoteTransformInterpolator>())
        motion->RefreshOwnershipState();
}

// --- Buttons of special cars ---

void ViewController::ExplodeCarKamikadze() {
    if (carKamikadze) carKamikadze->Explode();
}

void ViewController::ActivatePoliceLight() {
    auto* light = activeCarController ? activeCarController->GetComponentInChildren<PoliceLight>(true) : nullptr;
    if (!light) return;
    CustomGameplayTools::InvokeActionForAllGameTypes("SwitchActive", light, {!light->isActive},
                                                     Target::All.LatestOnly());
}

}  // namespace game
