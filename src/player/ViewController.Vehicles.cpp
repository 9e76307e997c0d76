// Getting into a vehicle and out again. The vehicle knows the camera and the controls of each seat.

#include "player/ViewController.h"
#include <algorithm>

#include "catalogue/IGravityGun.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/CustomGameplayTools.h"
#include "core/GameStatus.h"
#include "core/Ground.h"
#include "engine/net/NetworkView.h"
#include "engine/ui/CanvasSystem.h"
#include "modes/roleplay/police/PoliceLight.h"
#include "online/session/RealtimeAssetBundleHandler.h"
#include "online/session/TransferOwnershipManager.h"
#include "player/LocalPlayer.h"
#include "player/SeatOfPlayer.h"
#include "vehicles/CarController.h"
#include "vehicles/CarEnterTrigger.h"
#include "vehicles/VehicleRemoteTransformInterpolator.h"
#include "vehicles/craft/FlyController.h"
#include "world/CarKamikadze.h"

namespace game {

using TarnwickOnline::SeatType;

// Ends building mode, since the player can't build while driving.
static void PutAwayBuilding() {
    const LocalPlayer* player = LocalPlayer::Instance();
    if (IGravityGun* gun = player ? player->GravityGun() : nullptr) gun->SwitchBuildingMode(false);
}

void ViewController::SetVehicle(IVehicle* boarded) {
    vehicle = Ref<IVehicle>(boarded);
    activeCarController = Ref<Trundor::CarController>(dynamic_cast<Trundor::CarController*>(boarded));
    activeFlyContoller = Ref<FlyController>(dynamic_cast<FlyController*>(boarded));
}

bool ViewController::IsHiddenFromDriver(const GameObject& control) const {
    return vehicle && std::ranges::any_of(characterView, [&](const auto& hidden) { return hidden == &control; });
}

// --- Getting in ---

void ViewController::ActivateCar(IVehicle& wanted, CarEnterTrigger* through) {
    HideEnterButton();
    if (asked == &wanted) return;
    TakeBackAsking();
    // The last seat may have been taken since the button was offered.
    if (IsLocalVehicleViewActive() || !wanted.HasRoom()) return;
    asked = Ref<IVehicle>(wanted);
    door = Ref<CarEnterTrigger>(through);
    if (!wanted.Seats) return SitDown(SeatType::Driver);
    wanted.Seats->OnAnswer.Add(*this, &ViewController::TakeSeat);
    SeatOfPlayer::Take(*wanted.Seats);
}

void ViewController::TakeSeat(int playerId) {
    if (playerId != SeatOfPlayer::Id() || !asked) return;
    asked->Seats->OnAnswer.RemoveAll(*this);
    const auto* seat = asked->Seats->GetPlayerSeat(playerId);
    if (!seat || IsLocalVehicleViewActive())  // another player may have got the last seat
        TakeBackAsking();
    else
        SitDown(GameStatus::IsOnline() ? seat->Type : SeatType::Driver);
}

// Gives back the seat that the player has asked for, after a change of mind or a death. A refused request is taken
// back, too: the room would repeat it to players who join later, and they would see him in the seat.
void ViewController::TakeBackAsking() {
    const Ref<IVehicle> refused = std::exchange(asked, {});
    if (!refused || !refused->Seats) return;
    refused->Seats->OnAnswer.RemoveAll(*this);
    SeatOfPlayer::Leave(*refused->Seats);
}

void ViewController::SitDown(SeatType seat) {
    const Ref<IVehicle> boarded = std::exchange(asked, {});
    HideEnterButton();  // the button may have been shown again before the answer arrived
    PutAwayBuilding();
    SetVehicle(boarded.Get());
    SwitchControllers(false);
    currentTarget = Ref<Transform>(boarded->TargetTransform());
    if (!boarded->Activate(seat)) return ActivateCharacter(false);
    if (boarded->MyCamera) currentCamera = boarded->MyCamera;
    if (boarded->Active) AssignVehicleOwnershipToLocalDriver(boarded->TargetTransform());
    OnControllersSwitched->Raise(false);
    TrimForPassenger();
    HideViewSwitchInSoccer();
    if (door) door->OnPlayerSeated();
}

// Returns null offline.
static NetworkView* ViewOfVehicle(const Transform& driven) {
    if (!GameStatus::IsOnline() || !LocalPlayer::Instance()) return nullptr;
    const auto* shell = driven.GetComponentInParent<RealtimeAssetBundleHandler>(true);
    return ViewOf(shell ? shell->gameObject : driven.gameObject);
}

void ViewController::AssignVehicleOwnershipToLocalDriver(Transform& driven) {
    auto* motion = driven.GetComponent<VehicleRemoteTransformInterpolator>();
    NetworkView* view = ViewOfVehicle(driven);
    if (!view) {
        if (motion) motion->ObeyTools();
        return;
    }
    CustomGameplayTools::ChangeOwnerToLocalPlayer(*view);
    view->Lock();  // no other device can take control of the vehicle while the player drives
    if (auto* owned = TransferOwnershipManager::Instance()) owned->RegisterTrackedView(view);
    if (auto* thing = driven.GetComponentInParent<InteractableGravyObject>(true)) {
        if (thing->holded && !thing->IsMine()) thing->SetHolded(false);  // falls out of the beam of a friend
        thing->ApplyOwnershipTransferSnapshotState();
    }
    // Frees a vehicle of this player that a tool has frozen or made float. A friend's is freed when it changes hands.
    if (motion && view->IsMine()) motion->RefreshOwnershipState();
}

// --- Getting out ---

void ViewController::ActivateCharacter(bool fromButton) {
    TakeBackAsking();  // otherwise the answer would put the player into a vehicle a moment later
    // The respawn buttons call this, too: the player may have died on the moving train.
    if (!IsLocalVehicleViewActive()) return StandOnFloor();
    if (fromButton && vehicle && vehicle->HoldsPlayer()) return;
    const Ref<IVehicle> left = vehicle;
    if (left && left->Active)
        if (NetworkView* view = ViewOfVehicle(left->TargetTransform())) view->Lock(false);
    if (left) left->Deactivate();
    UndoTrim();
    SwitchControllers(true);
    StandOnFloor();
    if (left) {
        if (left->Seats) SeatOfPlayer::Leave(*left->Seats);
        auto* trigger = currentTarget ? currentTarget->GetComponentInChildren<CarEnterTrigger>(true) : nullptr;
        if (trigger) ExitFromVehicle(*trigger);
        HideEnterButton();
        OnOutFromCar->Raise(true);
    }
    SetVehicle(nullptr);
    ResetTargetToDefault();
    ShowPlayersCamera();
    OnControllersSwitched->Raise(true);
}

static Vector3 PlaceBefore(const CarEnterTrigger& door, const Transform* left) {
    const Vector3 exit = door.ExitPosition ? door.ExitPosition->Position() : door.transform.Position();
    return door.exitsExactly ? exit : FindFooting(exit, 10, left).value_or(exit);
}

std::optional<Pose> ViewController::PlaceBesideVehicle() const {
    const auto* way = vehicle && currentTarget ? currentTarget->GetComponentInChildren<CarEnterTrigger>(true) : nullptr;
    if (!way) return {};
    const Vector3 place = PlaceBefore(*way, currentTarget.Get());
    constexpr float deepest = 4;  // metres that the player would fall at most
    if (!FindGround({place + Vector3::Up, Vector3::Down}, deepest + 1)) return {};
    return Pose{place, Quaternion::Euler(0, currentTarget->EulerAngles().y, 0)};
}

void ViewController::ExitFromVehicle(CarEnterTrigger& trigger) {
    if (LocalPlayer* player = LocalPlayer::Instance()) {
        player->MoveTo(PlaceBefore(trigger, currentTarget.Get()));
        if (currentTarget) player->LookAlong(Quaternion::Euler(0, currentTarget->EulerAngles().y, 0));
    }
    trigger.DisableObjectsOnCarExited();
}

// In a room dead players leave their vehicle. Offline they stay in it, and see from there what has killed them.
void ViewController::OnPlayerDied() {
    Canvases().Select(nullptr);  // ends writing in the chat, whose text would receive the keys that move the next body
    if (GameStatus::IsOnline())
        ActivateCharacter(false);
    else if (!IsLocalVehicleViewActive())
        RememberFloor();
}

// --- Buttons of special cars ---

std::vector<Ref<GameObject>> ViewController::PlainVehicleView() const {
    std::vector<Ref<GameObject>> controls = vehicleView;
    std::erase_if(controls, [&](const auto& each) { return each == lightButton || each == explosiveButton; });
    return controls;
}

void ViewController::ExplodeCarKamikadze() {
    CustomGameplayTools::InvokeActionForAllGameTypes(&CarKamikadze::Explode, carKamikadze.Get(), {}, Target::All);
}

void ViewController::ActivatePoliceLight() {
    auto* light = activeCarController ? activeCarController->GetComponentInChildren<PoliceLight>(true) : nullptr;
    if (!light) return;
    CustomGameplayTools::InvokeActionForAllGameTypes(&PoliceLight::SwitchActive, light, {!light->isActive},
                                                     Target::All.LatestOnly());
}

}  // namespace game
