#include "vehicles/CarEnterTrigger.h"

#include <algorithm>

#include "actors/ActorBehaviorUI.h"
#include "actors/CombatActorBase.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "core/Layers.h"
#include "core/ModeRules.h"
#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "modes/party/steal/Participants.h"
#include "modes/roleplay/ChangeProfessionPopup.h"
#include "online/session/Belongings.h"
#include "online/session/NetPlayer.h"
#include "player/InCarButton.h"
#include "player/LocalPlayer.h"
#include "player/MainUIManager.h"
#include "player/ViewController.h"
#include "scene/PauseManager.h"
#include "vehicles/IVehicle.h"

namespace game {

namespace {

InCarButton* EnterButton() {
    const auto hud = MainUIManager::Instance();
    return hud ? hud->inCarButton.Get() : nullptr;
}

int OwnRole() {
    const RolesConfig::Role* role = NetPlayer::OwnRole();
    return role ? role->type : RolesConfig::None;
}

}  // namespace

void CarEnterTrigger::Start() {
    vehicle = Ref<IVehicle>(GetComponentInParent<IVehicle>(true));
    actor = Ref<CombatActorBase>(GetComponentInParent<CombatActorBase>(true));
    if (adIco) adIco->SetParent(transform.Parent());
    ShowAdIcon(true);
    _initialized = true;
}

void CarEnterTrigger::ShowAdIcon(bool on) {
    if (adIco) adIco->gameObject.SetActive(on && isAds);
}

// --- The offer ---

bool CarEnterTrigger::IsOwnPlayer(const Collider& other) const {
    const int layer = other.Layer();
    if ((layer != Layer::Character && layer != Layer::Local) || other.Tag() == "Ai") return false;
    const LocalPlayer* player = LocalPlayer::Instance();
    return player && PlayerBody::Above(other) == player;
}

bool CarEnterTrigger::Refuses() const {
    if (!actor) return false;
    const auto* ragdoll = actor->Ragdoll();
    return (isCharacter && (actor->electric || actor->mind.IsInterrupted())) || (ragdoll && ragdoll->IsRagdolled());
}

bool CarEnterTrigger::CanSeat() const { return vehicle && vehicle->HasRoom(); }

// Whether this is a bus and the player isn't a bus driver. He is then asked whether he wants to become one.
bool CarEnterTrigger::NeedsOtherProfession() const {
    return ModeRules::Current().HasRoles() && isPublicTransport && _roleType == RolesConfig::BusDriver &&
           OwnRole() != RolesConfig::BusDriver;
}

bool CarEnterTrigger::IsOfferedTo(bool justStepped) {
    LocalPlayer* player = LocalPlayer::Instance();
    if (player && player->IsAway()) return false;
    const auto* hands = player ? player->TargetTransform().GetComponent<Logic::StealMode::IBrainrotHolder>() : nullptr;
    if (hands && hands->IsHoldingBrainrot()) return false;
    if (!ModeRules::Current().HasRoles()) return true;
    const bool open = isPublicTransport || IsOwnThing(gameObject);
    if (OwnRole() == _roleType || _roleType != RolesConfig::BusDriver) return open;
    if (auto* popup = justStepped ? ChangeProfessionPopup::Instance() : nullptr)
        popup->Show(RolesConfig::BusDriver, [self = Ref<CarEnterTrigger>(this)] {
            if (self) self->TryEnterCar();
        });
    return false;
}

void CarEnterTrigger::OnTriggerStay(Collider& other) {
    InCarButton* button = _initialized && IsOwnPlayer(other) ? EnterButton() : nullptr;
    if (!button) return;
    if (Refuses() || !CanSeat() || (actor && actor->dead)) {
        button->Deactivate(*this);
        if (auto* popup = NeedsOtherProfession() ? ChangeProfessionPopup::Instance() : nullptr) popup->Hide();
        return;
    }
    stepsWithoutPlayer = 0;
    const bool justStepped = !std::exchange(playerIn, true);
    if (!IsOfferedTo(justStepped))
        button->Deactivate(*this);
    else
        button->Activate(*this);
    ShowAdIcon(false);
}

void CarEnterTrigger::OnTriggerExit(Collider& other) {
    if (IsOwnPlayer(other)) OnPlayerGone();
}

// Notices that the player is gone when a portal or the police took him away: OnTriggerExit is not called then.
void CarEnterTrigger::PhysicsStep() {
    if (playerIn && ++stepsWithoutPlayer > 2) OnPlayerGone();
}

void CarEnterTrigger::OnPlayerGone() {
    DisableButton();
    if (auto* popup = NeedsOtherProfession() ? ChangeProfessionPopup::Instance() : nullptr) popup->Hide();
    ShowAdIcon(true);
}

void CarEnterTrigger::DisableButton() {
    playerIn = false;
    if (InCarButton* button = EnterButton()) button->Deactivate(*this);
}

void CarEnterTrigger::OnDisable() {
    if (playerIn) OnPlayerGone();
}

void CarEnterTrigger::Disable() { gameObject.SetActive(false); }

// --- In and out ---

bool CarEnterTrigger::HandsAreFree() {
    const LocalPlayer* player = LocalPlayer::Instance();
    return !player || player->CanChangeWeapon();
}

bool CarEnterTrigger::TryEnterCar() {
    const NetPlayer* inRoom = NetPlayer::Instance();
    if (inRoom && (inRoom->IsStunned() || inRoom->IsInPrison)) return false;
    ViewController* view = ViewController::Instance();
    auto* wanted = GetComponentInParent<IVehicle>(true);
    auto* mount = GetComponentInParent<CombatActorBase>(true);
    if (PauseManager* pause = PauseManager::Instance(); pause && *PauseManager::paused) pause->PlayApplication();
    if (!view || !wanted || !HandsAreFree() || (mount && mount->dead)) return false;
    if (auto* chooser = mount ? ActorBehaviorUI::Instance() : nullptr) {
        chooser->HideOpenActorBehaviorButton(*mount);
        chooser->HideActorBehaviorSettings(*mount);
    }
    isAds = false;
    ShowAdIcon(false);
    view->ActivateCar(*wanted, this);
    return view->vehicle == wanted;
}

void CarEnterTrigger::OnPlayerSeated() {
    auto* mount = GetComponentInParent<CombatActorBase>(true);
    if (mount && !mount->dead) mount->ride.Posses();
    for (const Ref<GameObject>& object : _enableObjectsOnCarEntered)
        if (object) object->SetActive(true);
    OnEnteredCar();
}

void CarEnterTrigger::DisableObjectsOnCarExited() {
    for (const Ref<GameObject>& object : _enableObjectsOnCarEntered)
        if (object) object->SetActive(false);
}

void CarEnterTrigger::Update() {
    if (isCharacter && actor) transform.SetLocalPosition({});
    const bool isNeeded = !blockExitPointPositioning && ExitPosition && vehicle && vehicle->IsManned();
    if (isNeeded && Time().Now() >= nextLook) MirrorExit();
    if (!isAds || !adIco) return;
    LocalPlayer* player = LocalPlayer::Instance();
    const Transform* body = player ? &player->TargetTransform() : nullptr;
    const ViewController* view = ViewController::Instance();
    const bool onFoot = body && (body->gameObject.ActiveInHierarchy() || !view || !view->currentTarget);
    if (onFoot || (view && view->currentTarget))
        adIco->LookAt((onFoot ? *body : *view->currentTarget).Position() + Vector3::Up);
}

// Moves the exit to the other side of the vehicle when there is a wall on this side.
void CarEnterTrigger::MirrorExit() {
    nextLook = Time().Now() + 0.1;
    const Vector3 way = ExitPosition->Position() - transform.Position(), up = transform.Up();
    const Vector3 aside = way - up * Vector3::Dot(way, up);  // along the vehicle's floor, however it stands
    if (IsBlocked(aside) && !IsBlocked(-aside)) ExitPosition->SetPosition(ExitPosition->Position() - aside * 2);
}

bool CarEnterTrigger::IsBlocked(Vector3 way) const {
    // Metres above the ground, and metres that the player needs to stand there.
    constexpr float above = 0.25f, room = 0.5f;
    const Vector3 from = transform.Position() + transform.Up() * above;
    const auto met = Physics().RaycastAll({from, way.Normalized()}, way.Length() + room,
                                          Layer::Mask(Layer::Default, Layer::GravyGunObject), Triggers::Ignore);
    return std::ranges::any_of(met, [this](const RaycastHit& hit) {
        return !vehicle || !hit.Object().GetTransform().IsChildOf(vehicle->TargetTransform());
    });
}

}  // namespace game
