#include "player/ViewController.h"

#include "catalogue/KelvaryButtonContainer.h"
#include "core/GameStatus.h"
#include "engine/base/Coroutine.h"
#include "engine/net/NetworkView.h"
#include "engine/net/RealtimeClient.h"
#include "engine/physics/CharacterController.h"
#include "online/session/NetPlayer.h"
#include "player/CharacterTargetRay.h"
#include "player/InCarButton.h"
#include "player/LocalPlayer.h"
#include "player/LookJoystick.h"
#include "player/MainUIManager.h"
#include "scene/CameraFieldOfView.h"
#include "scene/SimpleCameraController.h"
#include "vehicles/CarController.h"
#include "world/GuidedMissile.h"

namespace game {

namespace {

void SetActive(const Ref<GameObject>& object, bool active) {
    if (object) object->SetActive(active);
}

// Some groups of controls stay hidden in modes that don't use them.
void SetControlsActive(const Ref<GameObject>& controls, bool active) {
    if (auto* container = controls ? controls->GetComponent<KelvaryButtonContainer>() : nullptr)
        container->SetActive(active);
    else
        SetActive(controls, active);
}

}  // namespace

MethodTable ViewController::Methods() {
    return Component::Methods().With(
        {{"ActivateCharacterForSpecificClient", &ViewController::ActivateCharacterForSpecificClient, Caller::Anybody}});
}

bool ViewController::ShouldIgnoreVehicleCameraUIBlocking() const {
    return IsLocalVehicleViewActive() && MainUIManager::Instance();
}

void ViewController::Start() {
    LocalPlayer::OnDied->Add(*this, &ViewController::OnPlayerDied);
    // In a room the player has a new body and a new camera after each death.
    LocalPlayer::OnSpawned->Add(*this, [this](LocalPlayer&) { StartRoutine(WaitForPlayer()); });
    StartRoutine(WaitForPlayer());
}

Routine ViewController::WaitForPlayer() {
    while (!LocalPlayer::Instance()) co_await NextFrame();
    if (IsLocalVehicleViewActive()) co_return;
    ResetTargetToDefault();
    ShowPlayersCamera();
}

void ViewController::ResetTargetToDefault() {
    LocalPlayer* player = LocalPlayer::Instance();
    if (!player) return;
    Transform& body = player->TargetTransform();
    const auto* marker = body.GetComponent<CharacterTargetRay>();  // the point at which actors aim
    currentTarget = marker ? Ref<Transform>(marker->CurrentTargetPoint()) : Ref<Transform>(body);
}

Transform& ViewController::PlayerOrVehicle() {
    const ViewController* view = Instance();
    return view && view->vehicle ? view->vehicle->TargetTransform() : LocalPlayer::Instance()->TargetTransform();
}

Transform* ViewController::Quarry() const {
    const LocalPlayer* player = LocalPlayer::Instance();
    return GameStatus::IsOnline() || (player && player->IsAway()) ? nullptr : currentTarget.Get();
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
    if (!GameStatus::IsOnline())
        (activateCharacter ? OnExitVehicle : OnEnterVehicle)->Raise();
    else
        activateCharacter ? ExitVehicle() : EnterVehicle();
    for (const Ref<GameObject>& controls : characterView) SetControlsActive(controls, activateCharacter);
    if (guidedMissile) {
        SetActive(missileView, !activateCharacter);
        if (missileCameraController) missileCameraController->gameObject.SetActive(!activateCharacter);
        if (activateCharacter) guidedMissile = {};
    }
    if (!vehicle) return;
    for (const Ref<GameObject>& controls : vehicle->Controls(*this)) SetActive(controls, !activateCharacter);
    if (!activateCharacter) HideViewSwitchInSoccer();
}

static void TellRoom(void (NetPlayer::*method)()) {
    const NetPlayer* player = NetPlayer::Instance();
    if (auto* view = player ? player->GetComponent<NetworkView>() : nullptr)
        view->Call(method, Target::All.LatestOnly());
}

void ViewController::EnterVehicle() { TellRoom(&NetPlayer::EnterVehicle); }

void ViewController::HideEnterButton() {
    if (const auto hud = MainUIManager::Instance(); hud && hud->inCarButton) hud->inCarButton->Deactivate();
}

void ViewController::ExitVehicle() {
    HideEnterButton();
    TellRoom(&NetPlayer::ExitVehicle);
}

void ViewController::ActivateCharacterForSpecificClient(int id) {
    const bool isWreck = vehicle ? vehicle->Health() <= 0 : !guidedMissile;
    if (Realtime().Me().Number() == id && isWreck) ActivateCharacter(false);
}

void ViewController::ActivateMissile(GuidedMissile& missile) {
    guidedMissile = Ref<GuidedMissile>(missile);
    RememberFloor();
    SwitchControllers(false);
    if (missileCameraController && missileCameraController->camera) {
        missile.cameraTransform = missileCameraController->camera->transform;
        missileCameraController->UpdateCamPosInstantly(missile.transform, missile.transform, {}, missile.cameraOffset);
    }
    OnControllersSwitched->Raise(false);
}

void ViewController::RememberFloor() {
    LocalPlayer* player = LocalPlayer::Instance();
    const auto* legs = player ? player->TargetTransform().GetComponent<CharacterController>() : nullptr;
    floor = Ref<MovingFloor>(legs ? legs->Floor() : nullptr);
    if (floor) floorBefore = floor->transform.GetPose();
}

// Puts the player back onto the floor, which has not taken the inactive body along.
void ViewController::StandOnFloor() {
    const Ref<MovingFloor> under = std::exchange(floor, {});
    LocalPlayer* player = LocalPlayer::Instance();
    if (!under || !player) return;
    const Pose now = under->Carry(player->TargetTransform().GetPose(), floorBefore);
    player->MoveTo(now.position);
    player->TurnTo(now.rotation.EulerAngles().y);
}

}  // namespace game
