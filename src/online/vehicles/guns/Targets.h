#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Event.h"

namespace game {
class CombatActorHealth;
}

namespace game::DraxumCOnline::Orvennic {

bool IsFoe(const CombatActorHealth& health);  // one whom everybody fights: a Vorlim or an enemy
Vector3 MiddleOf(const Transform& target);    // where to aim
Vector3 VelocityOf(const Transform& target);  // of its body; zero without one

// Where a shot of this speed meets what moves evenly. Where it is now, if it can't be caught.
Vector3 GetInterceptPoint(Vector3 shooter, float speed, Vector3 target, Vector3 velocity);

// Chooses whom a vehicle or a turret aims at: monsters and enemies that live, within its range.
class TargetSelector : public Component {
public:
    float range = 1000;           // metres
    bool selectsNearest = false;  // by itself, as turrets do; otherwise the player chooses
    Event<> onSelectedTargetChanged;

    Transform* SelectedTarget() const { return selected.Get(); }  // null: nobody
    void Select(Transform* target);
    void Cycle(bool forward);
    void SelectNearest();
    void SelectFront();                       // the one most in front
    std::vector<Transform*> Targets() const;  // the nearest first

    void Update() override;

private:
    Ref<Transform> selected;
    double nextLook = 0;  // game time
};

// Locks onto a target that stays before it for a while.
class TargetLocker : public Component {
public:
    enum class LockState { NoLock, Locking, Locked };

    float lockingRange = 1000;        // metres
    float lockingAngle = 20;          // degrees off its forward direction
    float lockingTime = 1.5f;         // seconds
    bool lockingEnabled = true;       // by itself; otherwise it keeps what it is told
    Ref<Transform> lockingReference;  // what has to face the target; none: its own place
    Event<> onLockChanged;            // its state or its target

    Transform* Target() const { return target.Get(); }
    LockState State() const { return state; }
    bool IsLocked() const { return state == LockState::Locked && target; }
    void SetTarget(Transform* newTarget);
    void SetState(LockState newState);
    bool SeesTarget() const;  // it lives, is near enough and in front

    void Update() override;

private:
    Ref<Transform> target;
    LockState state = LockState::NoLock;
    double since = 0;  // game time
};

}  // namespace game::DraxumCOnline::Orvennic
