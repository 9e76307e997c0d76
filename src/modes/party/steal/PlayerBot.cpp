#include "modes/party/steal/PlayerBot.h"

#include <algorithm>

#include "core/LoggerHelper.h"
#include "engine/render/SkinnedMeshRenderer.h"
#include "modes/party/steal/Brainrot.h"
#include "modes/party/steal/PlayerSkinApplier.h"
#include "modes/party/steal/StealMode_SpotsGroup.h"

namespace game::Logic::StealMode {

void PlayerBot::Initialize(const TarnwickOnline::SpawnArea& walkableArea, std::shared_ptr<StealMode_PlayerInfo> info) {
    playerInfo = std::move(info);
    _stateMachine = std::make_shared<PlayerBotStateMachine>(*this);
    behaviour = std::make_shared<game::Logic::StealMode::BotBehaviour>(walkableArea, *this);
    BotQelRagdoll = Ref<game::Logic::StealMode::BotQelRagdoll>(GetComponent<game::Logic::StealMode::BotQelRagdoll>());
    if (BotQelRagdoll) BotQelRagdoll->Init();
    if (auto* skin = GetComponent<PlayerSkinApplier>()) skin->OnSkinChanged.Add(*this, &PlayerBot::FitToSkin);
    EnterIdle();
    behaviour->StartRandomBehaviour();
    if (_nicknameHolder) _nicknameHolder->SetText(playerInfo->Nickname);
}

void PlayerBot::Update() {
    if (!_stateMachine) return;
    _stateMachine->Tick();
    behaviour->Tick();
}

void PlayerBot::PhysicsStep() {
    if (_stateMachine) _stateMachine->FixedTick();
}

void PlayerBot::LateUpdate() {
    if (_stateMachine) _stateMachine->LateTick();
}

void PlayerBot::OnDestroy() {
    if (_stateMachine) _stateMachine->Cleanup();
}

float PlayerBot::Speed() const {
    const NavAgent* agent = ActorNavMeshAgent->Agent();
    return agent ? agent->speed : 0;
}

void PlayerBot::ReachTarget(Vector3 point, std::function<void()> onReached, std::function<void()> onFailed) {
    _stateMachine->Enter<BotReachTargetState>(
        BotReachTargetState::Payload{point, std::move(onReached), std::move(onFailed)});
}

void PlayerBot::FollowTarget(IBotTarget& target, std::function<void()> onReached, std::function<void()> onFailed) {
    _stateMachine->Enter<ActorFollowTargetState>(
        ActorFollowTargetState::Payload{Ref<IBotTarget>(target), std::move(onReached), std::move(onFailed)});
}

void PlayerBot::Fight(IBotTarget& target, std::function<void()> onFinished) {
    _stateMachine->Enter<BotFightState>(BotFightState::Payload{Ref<IBotTarget>(target), std::move(onFinished)});
}

// --- Being hit ---

bool PlayerBot::IsStunned() const { return dynamic_cast<const BotStunnedState*>(GetActiveState()); }

void PlayerBot::OnHit(Vector3 direction) {
    if (held) ReleaseBrainrotToLastSpot();
    if (IsStunned() || !_stateMachine) return;
    constexpr float push = 15;
    if (BotQelRagdoll) BotQelRagdoll->RagdollIn(direction, push);
    EnterStunnedState();
}

// --- Carrying a figure ---

void PlayerBot::GrabBrainrot(Brainrot& figure) {
    if (!_grabPoint) LoggerHelper::LogError("GrabBrainrot _grabPoint == null");
    held = figure;
    figure.DisableCollider();
    figure.SetParent(_grabPoint.Get());
    figure.transform.SetLocalPose({}, Quaternion::Identity);
    ActorAnimator->SetLayerWeight(carryingLayer, 1);
    SetNicknameHolderPosition(1);
}

void PlayerBot::ReleaseBrainrotToLastSpot() {
    if (held) {
        held->Release();
        held->SetToSpot(held->Spot.Get());
    }
    ForgetFigure();
}

void PlayerBot::ReleaseBrainrotToNewSpot() {
    StealMode_Spot* spot = playerInfo->SpotsGroup->TryGetFreeSpot();
    if (!held || !spot) return ReleaseBrainrotToLastSpot();
    held->Release();
    held->ChangeOwnerAndSpotInstant(*spot, playerInfo->Id);
    ForgetFigure();
}

void PlayerBot::ClearHeldBrainrot() {
    if (held) held->Release();
    ForgetFigure();
}

void PlayerBot::ForgetFigure() {
    held = {};
    ActorAnimator->SetLayerWeight(carryingLayer, 0);
    SetNicknameHolderPosition(0);
}

// Puts the name and the carried figure above the head, as some skins are much taller than others.
void PlayerBot::FitToSkin(int) {
    const float top = GetComponentInChildren<SkinnedMeshRenderer>()->mesh->GetBounds().Max().y;
    const float figure = std::max(top, 2.05f);
    _grabPoint->SetLocalPosition({0, figure, 0});
    _nicknameHolderPosition = {std::max(top + 0.25f, 2.3f), figure + 3.35f};
    SetNicknameHolderPosition(IsHoldingBrainrot());
}

void PlayerBot::SetNicknameHolderPosition(size_t index) {
    if (_nicknameHolder && index < _nicknameHolderPosition.size())
        _nicknameHolder->transform.Parent()->SetLocalPosition({0, _nicknameHolderPosition[index], 0});
}

void PlayerBot::ShowWeapon() {
    if (_weapon && !_weapon->ActiveSelf()) _weapon->SetActive(true);
}

void PlayerBot::HideWeapon() {
    if (_weapon && _weapon->ActiveSelf()) _weapon->SetActive(false);
}

}  // namespace game::Logic::StealMode
