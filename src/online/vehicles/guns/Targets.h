#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Event.h"

namespace game {
class CombatActorHealth;
}

namespace game::DraxumCOnline::Orvennic {

bool IsFoe(const CombatActorHealth& health);  // a Vorlim or an enemy, whom everybody fights
Vector3 MiddleOf(const Transform& target);    // the point to aim at
Vector3 VelocityOf(const Transform& target);  // velocity of the target's body; zero without one

// Returns the point where a shot of this speed meets a target that moves evenly. If the target cannot be caught,
// returns the point where it is now.
Vector3 GetInterceptPoint(Vector3 shooter, float speed, Vector3 target, Vector3 velocity);

// Selects the target of a vehicle or a turret, among the living monsters and enemies within its range.
class TargetSelector : public Component {
public:
    float range = 1000;           // metres
    bool selectsNearest = false;  // true: selects by itself, as turrets do; false: the player chooses
    Event<> onSelectedTargetChanged;

    Transform* SelectedTarget() const { return selected.Get(); }  // null: nobody
    // Velocity of the selected target, metres a second. It is measured, as most monsters have a body without a
    // velocity.
    Vector3 TargetVelocity() const { return velocity; }
    void Select(Transform* target);
    void Cycle(bool forward);
    void SelectNearest();
    void SelectFront();                       // the target that is most in front
    std::vector<Transform*> Targets() const;  // the nearest first

    void Update() override;

private:
    void MeasureVelocity();

    Ref<Transform> selected;
    Vector3 velocity, lastPlace;  // of the selected target
    double nextLook = 0;          // game time
};

// Locks onto a target that stays before it for a while.
class TargetLocker : public Component {
public:
    enum class LockState { NoLock, Locking, Locked };

    float lockingRange = 1000;        // metres
    float lockingAngle = 20;          // degrees off the forward direction
    float lockingTime = 1.5f;         // seconds
    bool lockingEnabled = true;       // true: locks by itself; false: keeps what it is told
    Ref<Transform> lockingReference;  // the part that has to face the target; null: this object
    Event<> onLockChanged;            // raised when the state or the target changes

    Transform* Target() const { return target.Get(); }
    LockState State() const { return state; }
    bool IsLocked() const { return state == LockState::Locked && target; }
    void SetTarget(Transform* newTarget);
    void SetState(LockState newState);
    bool SeesTarget() const;  // the target is alive, near enough and in front

    void Update() override;

private:
    Ref<Transform> target;
    LockState state = LockState::NoLock;
    double since = 0;  // game time
};

}  // namespace game::DraxumCOnline::Orvennic
