#include "modes/party/steal/Brainrot.h"

#include <utility>

#include "core/Format.h"
#include "core/LoggerHelper.h"
#include "core/UITools.h"
#include "engine/base/EnumNames.h"
#include "engine/base/World.h"
#include "modes/party/steal/Player_BotTarget.h"
#include "modes/party/steal/StealModeHandler.h"
#include "modes/party/steal/StealModeUI.h"
#include "modes/party/steal/StealMode_SpotsHandler.h"

namespace game::Logic::StealMode {

bool IBrainrotHolder::IsStealing() const {
    const Brainrot* held = HeldBrainrot();
    return held && held->State == BrainrotState::Stolen;
}

void Brainrot::Initialize(const BrainrotData& data) {
    Price = data.Price;
    Rarity = data.Rarity;
    Income = data.Income;
    _locomotion.Initialize(*_actorNavMeshAgent, _actorAnimator.Get(), *this);
    _locomotion.SetHashes("loco", "Blend");
    if (const NavAgent* agent = _actorNavMeshAgent->Agent()) _locomotion.SetMaxSpeed(agent->speed);
    if (_actorAnimator) _actorAnimator->SetTrigger("loco");
    WriteLabel();
}

void Brainrot::WriteLabel() {
    if (!_infoLabel) return;
    using PellionCOnline::UI::Tools::UITools;
    _infoLabel->SetText(NameDisplayed + "\n" +
                        Format("<color={0}>{1}</color>\n", GetRarityColor(), std::string(NameOf(Rarity))) +
                        "<color=#C3F500>$" + UITools::ToMoneyFormat(Income) + "/sec</color>\n" +
                        Format("<color=#39DD00>{0}$</color>", Price));
}

std::string Brainrot::GetRarityColor() const {
    switch (Rarity) {
        case BrainrotRarity::Rare: return "#00C9FF";
        case BrainrotRarity::Epic: return "#9847FF";
        case BrainrotRarity::Legendary: return "#FFA700";
        default: return "#70DD37";
    }
}

void Brainrot::MoveTo(Vector3 position, std::function<void()> onReached) {
    _actorNavMeshAgent->EnableAgent();
    _targetPosition = position;
    _onReachedPoint = std::move(onReached);
    _movingToPoint = true;
    _actorNavMeshAgent->SetStopped(false);
    _actorNavMeshAgent->SetDestination(position);
    State = BrainrotState::Walking;
}

void Brainrot::Update() {
    if (State == BrainrotState::None) return;
    _locomotion.UpdateAnimatorLocomotion();
    if (!_movingToPoint) return;
    _locomotion.RotateToVelocity();
    if (!HasArrived(transform.Position(), _targetPosition)) return;
    _movingToPoint = false;
    if (const auto arrive = std::exchange(_onReachedPoint, nullptr)) arrive();
}

bool Brainrot::Purchase(int ownerId) {
    LoggerHelper::Log("[Brainrot] Brainrot Purchase 1");
    const auto bases = StealMode_SpotsHandler::Instance();
    StealMode_Spot* spot = bases ? bases->TryGetEmptySpot(ownerId) : nullptr;
    LoggerHelper::Log(Format("[Brainrot] Brainrot Purchase 2 hasSpot {0}", spot != nullptr));
    if (!spot) return false;
    Owned = true;
    OwnerId = ownerId;
    spot->SetBrainrot(this);
    spot->SetState(StealMode_Spot::SpotState::WaitingBrainrot);
    Spot = Ref<StealMode_Spot>(spot);
    MoveTo(spot->transform.Position(), [this] { SetToSpot(Spot.Get()); });
    if (const auto screen = StealModeUI::Instance()) screen->HideBuyBrainrotButton(*this);
    if (const auto scene = StealModeHandler::Instance()) scene->BrainrotsSpawner().RemoveFromAvailable(*this);
    return true;
}

void Brainrot::SetToSpot(StealMode_Spot* spot) {
    if (!spot) return;
    _actorNavMeshAgent->DisableAgent();
    transform.SetPose(spot->transform.Position(), spot->transform.Rotation());
    spot->SetState(StealMode_Spot::SpotState::GettingIncome);
    State = BrainrotState::AtSpot;
}

void Brainrot::SetToSpotInstant(StealMode_Spot& spot, int ownerId) {
    _movingToPoint = false;
    Owned = true;
    OwnerId = ownerId;
    spot.SetBrainrot(this);
    SetToSpot(&spot);
    Spot = spot;
}

void Brainrot::ChangeOwnerAndSpotInstant(StealMode_Spot& spot, int ownerId) {
    const auto bases = StealMode_SpotsHandler::Instance();
    if (Owned && bases)
        if (StealMode_Spot* last = bases->TryGetOccupiedSpotOfOwner(OwnerId, *this)) last->SetBrainrot(nullptr);
    SetToSpotInstant(spot, ownerId);
}

void Brainrot::OnGrabbed(bool stolen, bool setTransparent) {
    if (!Owned) return;
    State = stolen ? BrainrotState::Stolen : BrainrotState::Grabbed;
    _movingToPoint = false;
    _actorNavMeshAgent->DisableAgent();
    const auto bases = StealMode_SpotsHandler::Instance();
    const StealMode_SpotsGroup* base = bases ? bases->GetSpotsByOwnerId(OwnerId) : nullptr;
    if (StealMode_Spot* spot = base ? base->TryGetOccupiedSpotBy(*this) : nullptr)
        spot->SetState(stolen ? StealMode_Spot::SpotState::Stolen : StealMode_Spot::SpotState::WaitingBrainrot);
    else
        LoggerHelper::Log("[Brainrot] " + Name() + " OnGrabbed but no spot found");
    if (setTransparent && _transparency) _transparency->SetTransparent(true);
    if (const auto screen = StealModeUI::Instance()) screen->HideGrabButton(*this);
}

void Brainrot::Release() {
    if (_transparency) _transparency->SetTransparent(false);
    SetParent(nullptr);
    transform.SetLocalScale(Vector3::One);  // the player may have grown or shrunk with the figure in his hands
    EnableCollider();
}

void Brainrot::Remove() { Destroy(gameObject); }

// Offers the figure also to a player who already stood before its spot when it arrived there.
void Brainrot::Interact() {
    Player_BotTarget* player = Player_BotTarget::Instance();
    if (Owned && player) player->OnCameUpTo(*this);
}

void Brainrot::EnableCollider() {
    if (_collider && !_collider->Enabled()) _collider->SetEnabled(true);
}

void Brainrot::DisableCollider() {
    if (_collider && _collider->Enabled()) _collider->SetEnabled(false);
}

void Brainrot::EnablePhysics() {
    if (!_rigidbody) return;
    _rigidbody->SetKinematic(false);
    _rigidbody->SetUsesGravity(true);
}

void Brainrot::DisablePhysics() {
    if (!_rigidbody) return;
    _rigidbody->SetKinematic(true);
    _rigidbody->SetUsesGravity(false);
}

}  // namespace game::Logic::StealMode
