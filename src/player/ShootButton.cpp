#include "player/ShootButton.h"

#include <algorithm>

#include "actors/ActorsController.h"
#include "actors/CombatActorBase.h"
#include "catalogue/IGravityGun.h"
#include "catalogue/InteractableGravyObject.h"
#include "core/CustomGameplayTools.h"
#include "core/GameStatus.h"
#include "core/LoggerHelper.h"
#include "engine/ui/CanvasSystem.h"
#include "online/play/OnlineActorsController.h"
#include "online/play/OnlineCombatActorBase.h"
#include "online/session/NetPlayer.h"
#include "player/LocalPlayer.h"
#include "services/AnalticsManager.h"

namespace game {

using TarnwickOnline::GunType;
void ShootButton::Wake() {
    _defaultPosition = ShootRectTransform().AnchoredPosition();
    if (!_lookJoystick) _lookJoystick = Ref<LookJoystick>(GetComponentInParent<LookJoystick>(true));
    LocalPlayer::OnToolChanged->Add(*this, &ShootButton::FollowTool);
}

// A button that was pressed while the player drew a gun fires it without a new press.
void ShootButton::FollowTool(HandTool) {
    if (_pressed && !IsGravyButton()) TryActivateEnemies();
}

void ShootButton::OnEnable() {
    if (Tag() == "ShootButton") instance = Ref<ShootButton>(this);
    CancellPress();
}

// The button is hidden in vehicles and with the binoculars, and the player must not go on aiming there.
void ShootButton::OnDisable() {
    if (AimActive) CancelAim();
    CancellPress();
}

// Whether the gravity gun holds an object, apart from a part in building mode. Then only the gravity button works.
bool ShootButton::GunHoldsSomething() {
    const LocalPlayer* player = LocalPlayer::Instance();
    const IGravityGun* gun = player ? player->GravityGun() : nullptr;
    return gun && gun->HoldsThing();
}

void ShootButton::OnPointerDown(Pointer& pointer) {
    if (!GameStatus::IsOnline() && !IsGravyButton() && GunHoldsSomething()) return;
    if (_lookJoystick) _lookJoystick->OnPointerDown(pointer);
    if (_aimShotUsing) return;  // another finger shoots with the button for quick shots
    _pressed = true;
    wasFelt = liftsLater = false;
    pointerId = pointer.id;
    if (IsGravyButton()) {
        OnDown();
    } else {
        StartRoutine(Press());
        TryActivateEnemies();
        OnAction->Raise(FireButtonPressedState::Begin);
    }
}

void ShootButton::OnPointerUp(Pointer& pointer) {
    if (_lookJoystick) _lookJoystick->OnPointerUp(pointer);
    if (Canvases().IsPressed(gameObject)) return;  // by another finger
    if (_pressed && !wasFelt)
        liftsLater = true;
    else
        Lift();
}

void ShootButton::LateUpdate() {
    // A player who has changed guns must not go on looking through the scope.
    if (AimActive && !_aimShotUsing && TarnwickOnline::GunInHand() != GunType::Sniper) CancelAim();
    if (liftsLater && wasFelt) Lift();
}

void ShootButton::Lift() {
    liftsLater = false;
    if (_aimShotUsing) return;
    // In a room the gun also places things while it holds one, and a click must place only one.
    liftedWhileHolding = !GameStatus::IsOnline() && !IsGravyButton() && !AimActive && GunHoldsSomething();
    if (!liftedWhileHolding) CancellPress();
}

void ShootButton::CancellPress() {
    StopAllRoutines();
    _pressed = liftedWhileHolding = liftsLater = false;
    pointerId = nobody;
    ShootRectTransform().SetAnchoredPosition(_defaultPosition);
    if (!IsGravyButton()) OnAction->Raise(FireButtonPressedState::Cancel);
}

void ShootButton::PhysicsStep() {
    if (_aimShotUsing && aimButton && !aimButton->ActiveInHierarchy()) StopQuickShot();
    if (liftedWhileHolding && !GunHoldsSomething()) CancellPress();
    if (_pressed) {
        wasFelt = true;
        const Pointer* pointer = Canvases().FindPointer(pointerId);
        const Vector3 place = transform.Position();
        if (pointer && Vector2::Distance(pointer->position, Vector2(place)) < followDistance)
            transform.SetPosition(Vector3(pointer->position));
        if (!IsGravyButton()) OnAction->Raise(FireButtonPressedState::Press);
    }
    if (IsGravyButton()) OnButton(_pressed);
}

void ShootButton::Show() {
    LoggerHelper::Log("[ShootButton] Show");
    gameObject.SetActive(true);
}

void ShootButton::Hide() {
    LoggerHelper::Log("[ShootButton] Hide");
    if (AimActive) CancelAim();
    gameObject.SetActive(false);
}

// Whether the player holds a tool, which doesn't wake actors. In a room the kind of the gun decides. False in a
// vehicle.
static bool HoldsTool() {
    LocalPlayer* player = LocalPlayer::Instance();
    if (!player || !player->TargetTransform().gameObject.ActiveInHierarchy()) return false;
    if (GameStatus::IsOnline()) {
        const GunType gun = TarnwickOnline::GunInHand();
        return gun >= GunType::GravyGun && gun <= GunType::WaterHose;
    }
    return IsPeaceful(player->InHand());
}

void ShootButton::TryActivateEnemies() {
    if (!HoldsTool()) ActivateEnemies();
}

void ShootButton::ActivateEnemies() {
    const ActorsController* actors = ActorsController::Instance();
    if (!actors) return;
    const auto all = actors->CombatActors;
    if (!all.empty()) UserFirstStepsTracker::CompleteStep(UserFirstStepsTracker::StepType::Step_3_ActivatedMob);
    for (const Ref<CombatActorBase>& actor : all)
        if (actor)
            CustomGameplayTools::InvokeActionForAllGameTypes(&CombatActorBase::Activate, actor.Get(), {},
                                                             Target::All.LatestOnly());
    if (const auto simple = TarnwickOnline::ActorsController::Instance())
        for (const auto& actor : std::vector(simple->combatActors))
            if (actor)
                CustomGameplayTools::InvokeActionForAllGameTypes(&TarnwickOnline::CombatActorBase::Activate,
                                                                 actor.Get(), {}, Target::All.LatestOnly());
}

}  // namespace game
