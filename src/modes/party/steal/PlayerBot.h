#pragma once

#include <memory>
#include <vector>

#include "actors/ActorAnimator.h"
#include "actors/ActorInterfaces.h"
#include "actors/ActorNavMeshAgent.h"
#include "engine/ui/Text.h"
#include "modes/party/steal/BotBehaviour.h"
#include "modes/party/steal/BotQelRagdoll.h"
#include "modes/party/steal/BotStates.h"
#include "modes/party/steal/Participants.h"
#include "modes/party/steal/StealMode_PlayerInfo.h"

namespace game::Logic::StealMode {

// A rival of the player. It walks about, buys figures, steals from others, and knocks down thieves.
class PlayerBot : public Component,
                  public IBotTarget,
                  public IBrainrotHolder,
                  public IStealModePlayer,
                  public ITransformInterface {
public:
    // --- Set in the template ---
    Ref<game::ActorAnimator> ActorAnimator;
    Ref<game::ActorNavMeshAgent> ActorNavMeshAgent;
    Ref<game::Logic::StealMode::BotAnimationEvents> BotAnimationEvents;
    Ref<GameObject> _weapon;  // the bat, visible only during an attack
    Ref<Transform> AttackPoint, _grabPoint;
    float _size = 1;
    Ref<Text> _nicknameHolder;
    // Heights of the name above the ground: normally, and while carrying a figure. They depend on the bot's skin.
    std::vector<float> _nicknameHolderPosition;

    Ref<game::Logic::StealMode::BotQelRagdoll> BotQelRagdoll;  // null if the template has none

    void Initialize(const TarnwickOnline::SpawnArea& walkableArea, std::shared_ptr<StealMode_PlayerInfo> info);

    StealMode_PlayerInfo* PlayerInfo() const override { return playerInfo.get(); }
    Transform& TargetTransform() override { return transform; }
    float Size() const override { return _size; }
    bool IsStunned() const override;
    void OnHit(Vector3 direction) override;
    float GetMaxDistanceToTarget(const IBotTarget& target) const { return target.Size() / 2 + _size / 2 + 0.2f; }
    float Speed() const;  // metres a second when running

    Brainrot* HeldBrainrot() const override { return held.Get(); }
    void GrabBrainrot(Brainrot& figure) override;
    void ReleaseBrainrotToLastSpot() override;
    void ReleaseBrainrotToNewSpot() override;
    void ClearHeldBrainrot() override;
    void ShowWeapon();
    void HideWeapon();
    void SetNicknameHolderPosition(size_t index);

    void EnterIdle() { _stateMachine->Enter<BotIdleState>(); }
    void EnterStunnedState() { _stateMachine->Enter<BotStunnedState>(); }
    void EnterWaiting() { _stateMachine->Enter<BotWaitingState>(); }
    void ReachTarget(Vector3 point, std::function<void()> onReached, std::function<void()> onFailed);
    void FollowTarget(IBotTarget& target, std::function<void()> onReached, std::function<void()> onFailed);
    void Fight(IBotTarget& target, std::function<void()> onFinished);
    IState* GetActiveState() const { return _stateMachine ? _stateMachine->ActiveState() : nullptr; }
    game::Logic::StealMode::BotBehaviour* BotBehaviour() const { return behaviour.get(); }

    void SetPosition(Vector3 position) override { transform.SetPosition(position); }
    void SetRotation(Quaternion rotation) override { transform.SetRotation(rotation); }
    void SetParent(Transform* parent) override { transform.SetParent(parent); }

    void Update() override;
    void PhysicsStep() override;
    void LateUpdate() override;
    void OnDestroy() override;

private:
    static constexpr int carryingLayer = 2;  // layer of the animator that raises the arms

    void ForgetFigure();
    void FitToSkin(int);

    std::shared_ptr<StealMode_PlayerInfo> playerInfo;
    std::shared_ptr<PlayerBotStateMachine> _stateMachine;
    std::shared_ptr<game::Logic::StealMode::BotBehaviour> behaviour;
    Ref<Brainrot> held;
};

}  // namespace game::Logic::StealMode
