#include "player/ViewController.h"

#include "actors/CombatActorBase.h"
#include "catalogue/KelvaryButtonContainer.h"
#include "core/CustomGameplayTools.h"
#include "engine/anim/Animator.h"
#include "engine/audio/AudioListener.h"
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
#include "player/LocalPlayer.h"
#include "player/LookJoystick.h"
#include "player/MainUIManager.h"
#include "player/SeatOfPlayer.h"
#include "scene/CameraFieldOfView.h"
#include "scene/SimpleCameraController.h"
#include "vehicles/CarController.h"
#include "vehicles/CarEnterTrigger.h"
#include "vehicles/TornadoController.h"
#include "vehicles/VehiclePassengerActivator.h"
#include "vehicles/craft/FlyController.h"

namespace game {

using TarnwickOnline::NetCore;

namespace {

void SetActive(const Ref<GameObject>& object, bool active) {
    if (object) object->SetActive(active);
}

// Some groups of controls stay hidden in modes that do without them.
void SetControlsActive(const Ref<GameObject>& controls, bool active) {
    if (auto* container = controls ? controls->GetComponent<KelvaryButtonContainer>() : nullptr)
        container->SetActive(active);
    else
        SetActive(controls, active);
}

void HideEnterButton() {
    if (const auto hud = MainUIManager::Instance(); hud && hud->inCarButton) hud->inCarButton->Deactivate();
}

void MovePlayer(Vector3 place) {
    if (LocalPlayer* player = LocalPlayer::Instance()) player->MoveTo(place);
}

// While the ridden actor fights one does not get off by oneself.
bool HoldsRider(const CombatActorBase& actor) {
    return !actor.dead && !actor.freezed && actor.DefaultTypeOfActor != TypeOfActor::Vorlims && actor.anim &&
           actor.anim->GetBool("inFightLayer");
}

}  // namespace

MethodTable ViewController::Methods() {
    return Component::Methods().With(
        {{"ActivateCharacterForSpecificClient", &ViewController::ActivateCharacterForSpecificClient, Caller::Anybody}});
}

bool ViewController::ShouldIgnoreVehicleCameraUIBlocking() const {
    return IsLocalVehicleViewActive() && MainUIManager::Instance();
}

Routine ViewController::WaitForPlayer() {
    while (!LocalPlayer::Instance()) co_await NextFrame();
    ResetTargetToDefault();
    ShowPlayersCamera();
}

void ViewController::ResetTargetToDefault() {
    LocalPlayer* player = LocalPlayer::Instance();
    if (!player) return;
    Transform& body = player->TargetTransform();
    const auto* marker = body.GetComponent<CharacterTargetRay>();  // where he stands
    currentTarget = marker ? Ref<Transform>(marker->CurrentTargetPoint()) : Ref<Transform>(body);
}

Transform* ViewController::Quarry() const {
    const LocalPlayer* player = LocalPlayer::Instance();
    return NetCore::IsOnline() || (player && player->IsAway()) ? nullptr : currentTarget.Get();
}

void ViewController::ShowPlayersCamera() {
    if (const LocalPlayer* player = LocalPlayer::Instance()) currentCamera = Ref<Camera>(player->Eyes());
}

LookJoystick* ViewController::GetLookJoystick() const {
    for (const Ref<LookJoystick>& area : lookJoysticks)
        if (area && area->gameObject.ActiveInHierarchy()) return area.Get();
    return nullptr;
}

void ViewController::SwitchControllers(bool activateCharacter) {
    if (!NetCore::IsOnline())
        (activateCharacter ? OnExitVehicle : OnEnterVehicle)->Raise();
    else
        activateCharacter ? ExitVehicle() : EnterVehicle();
    for (const Ref<GameObject>& controls : characterView) SetControlsActive(controls, activateCharacter);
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

static void TellRoom(const char* method) {
    const NetPlayer* player = NetPlayer::Instance();
    if (auto* view = player ? player->GetComponent<NetworkView>() : nullptr)
        view->Call(method, Target::All.LatestOnly());
}

void ViewController::EnterVehicle() { TellRoom("EnterVehicle"); }

void ViewController::ExitVehicle() {
    HideEnterButton();
    TellRoom("ExitVehicle");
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

void ViewController::ActivateCharacter(bool fromButton) {
    if (!IsLocalVehicleViewActive()) return;
    const Ref<Trundor::CarController> car = activeCarController;
    if (car) {
        if (auto* actor = car->isCharacter ? car->GetComponentInParent<CombatActorBase>(true) : nullptr) {
            if (fromButton && HoldsRider(*actor)) return;
            actor->ride.PlayerExit();
        }
        LetGo(*car);
    }
    UndoTrim();
    SwitchControllers(true);
    SetVehiclePlayerControllerActive(false);
    if (car || activeFlyContoller) {
        if (car && car->Seats) SeatOfPlayer::Leave(*car->Seats);
        if (NetCore::IsOnline() && activeFlyContoller && activeFlyContoller->Seats)
            SeatOfPlayer::Leave(*activeFlyContoller->Seats);
        auto* trigger = currentTarget ? currentTarget->GetComponentInChildren<CarEnterTrigger>(true) : nullptr;
        if (trigger && car && car->IsWeapon && trigger->ExitPosition)
            MovePlayer(trigger->ExitPosition->Position());
        else if (trigger)
            ExitFromVehicle(*trigger);
        HideEnterButton();
        OnOutFromCar->Raise(true);
    }
    if (activeFlyContoller) {
        SetFlyPassengerCameraActive(false);
        if (flyVehicleCameraController) flyVehicleCameraController->gameObject.SetActive(false);
        activeFlyContoller->SwitchActive(false);
        CustomGameplayTools::InvokeActionForAllGameTypes("SetPlayerIn", activeFlyContoller.Get(), {false},
                                                         Target::All.LatestOnly());
        activeFlyContoller = {};
    }
    activeCarController = {};
    ResetTargetToDefault();
    ShowPlayersCamera();
    OnControllersSwitched->Raise(true);
}

void ViewController::LetGo(Trundor::CarController& car) {
    if (car.PassengerActivator) car.PassengerActivator->Deactivate();
    car.SetMassToDouble();
    if (auto* tornado = car.GetComponentInParent<TornadoController>(true)) tornado->SetControlledByPlayer(false);
    if (NetCore::IsOnline()) {  // the car goes on when a passenger leaves
        const auto* seat = car.Seats ? car.Seats->GetPlayerSeat(SeatOfPlayer::Id()) : nullptr;
        if (!seat || seat->Type != Seats::SeatType::Driver) return;
    }
    if (car.characterHealth) car.characterHealth->SetEnabled(false);
    car.BlockControl = true;
    CustomGameplayTools::InvokeActionForAllGameTypes("SetPlayerIn", &car, {false}, Target::All.LatestOnly());
    if (auto* ears = car.GetComponent<AudioListener>()) ears->SetEnabled(false);
}

void ViewController::ExitFromVehicle(CarEnterTrigger& trigger) {
    const Vector3 exit = trigger.ExitPosition ? trigger.ExitPosition->Position() : trigger.transform.Position();
    MovePlayer(Navigation().Nearest(exit, 10).value_or(exit));
    trigger.DisableObjectsOnCarExited();
}

}  // namespace game
