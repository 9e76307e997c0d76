#include "online/vehicles/guns/Targets.h"

#include <algorithm>
#include <cmath>

#include "actors/CombatActorBase.h"
#include "actors/CombatActorHealth.h"
#include "engine/base/Clock.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "online/play/OnlineCombatActorBase.h"

namespace game::DraxumCOnline::Orvennic {

bool IsFoe(const CombatActorHealth& health) {
    const auto* simpler = dynamic_cast<const TarnwickOnline::CombatActorBase*>(health.mortal.Get());
    if (!health.actor && !simpler) return false;
    const TypeOfActor side = health.actor ? health.actor->typeOfActor : simpler->typeOfActor;
    return side == TypeOfActor::Vorlims || side == TypeOfActor::Enemies;
}

static bool Lives(const Transform& target) {
    const auto* health = target.GetComponent<CombatActorHealth>();
    return target.gameObject.ActiveInHierarchy() && (!health || health->currentHp > 0);
}

Vector3 MiddleOf(const Transform& target) {
    const auto* solid = target.GetComponentInChildren<Collider>();
    return solid ? solid->GetBounds().center : target.Position();
}

Vector3 VelocityOf(const Transform& target) {
    const auto* body = target.GetComponentInParent<Body>(true);
    return body ? body->Velocity() : Vector3();
}

Vector3 GetInterceptPoint(Vector3 shooter, float speed, Vector3 target, Vector3 velocity) {
    // The time t of the hit solves |target + velocity t - shooter| = speed t.
    const Vector3 way = target - shooter;
    const float a = velocity.SqrLength() - speed * speed, b = 2 * Vector3::Dot(way, velocity), c = way.SqrLength();
    float time = -1;
    if (std::abs(a) < 1e-4f) {
        if (b < 0) time = -c / b;
    } else if (const float root = b * b - 4 * a * c; root >= 0) {
        const float first = (-b - std::sqrt(root)) / (2 * a), second = (-b + std::sqrt(root)) / (2 * a);
        time = std::min(first, second) > 0 ? std::min(first, second) : std::max(first, second);
    }
    return time > 0 ? target + velocity * time : target;
}

// --- Choosing ---

std::vector<Transform*> TargetSelector::Targets() const {
    std::vector<std::pair<float, Transform*>> found;
    for (CombatActorHealth* health : FindComponents<CombatActorHealth>()) {
        const float distance = Vector3::Distance(health->transform.Position(), transform.Position());
        if (distance <= range && health->currentHp > 0 && IsFoe(*health))
            found.emplace_back(distance, &health->transform);
    }
    std::ranges::stable_sort(found, {}, &std::pair<float, Transform*>::first);
    std::vector<Transform*> targets;
    for (auto& [distance, target] : found) targets.push_back(target);
    return targets;
}

void TargetSelector::Select(Transform* target) {
    if (selected == target) return;
    selected = Ref<Transform>(target);
    velocity = {};
    if (target) lastPlace = target->Position();
    onSelectedTargetChanged();
}

void TargetSelector::Cycle(bool forward) {
    const auto targets = Targets();
    if (targets.empty()) return Select(nullptr);
    const auto now = std::ranges::find(targets, selected.Get());
    const int count = int(targets.size()), at = int(now - targets.begin());
    const int next = now == targets.end() ? 0 : (at + (forward ? 1 : count - 1)) % count;
    Select(targets[size_t(next)]);
}

void TargetSelector::SelectNearest() {
    const auto targets = Targets();
    Select(targets.empty() ? nullptr : targets.front());
}

void TargetSelector::SelectFront() {
    const auto targets = Targets();
    const auto front = std::ranges::min_element(targets, {}, [&](const Transform* target) {
        return Vector3::Angle(transform.Forward(), target->Position() - transform.Position());
    });
    Select(front == targets.end() ? nullptr : *front);
}

void TargetSelector::MeasureVelocity() {
    const float seconds = Time().Delta();
    if (!selected || seconds <= 0) return;
    const Vector3 place = selected->Position();
    velocity = Vector3::Lerp(velocity, (place - lastPlace) / seconds, 8 * seconds);
    lastPlace = place;
}

void TargetSelector::Update() {
    if (selected && (!Lives(*selected) || Vector3::Distance(selected->Position(), transform.Position()) > range))
        Select(nullptr);
    MeasureVelocity();
    if (!selectsNearest || Time().Now() < nextLook) return;
    nextLook = Time().Now() + 0.5;
    SelectNearest();
}

// --- Locking ---

bool TargetLocker::SeesTarget() const {
    if (!target || !Lives(*target)) return false;
    const Transform& eyes = lockingReference ? *lockingReference : transform;
    const Vector3 way = target->Position() - eyes.Position();
    return way.Length() <= lockingRange && Vector3::Angle(eyes.Forward(), way) <= lockingAngle;
}

void TargetLocker::SetTarget(Transform* newTarget) {
    if (target == newTarget) return;
    target = Ref<Transform>(newTarget);
    state = LockState::NoLock;
    onLockChanged();
}

void TargetLocker::SetState(LockState newState) {
    if (std::exchange(state, newState) == newState) return;
    since = Time().Now();
    onLockChanged();
}

void TargetLocker::Update() {
    if (!lockingEnabled) return;
    if (!SeesTarget())
        SetState(LockState::NoLock);
    else if (state == LockState::NoLock)
        SetState(LockState::Locking);
    else if (state == LockState::Locking && Time().Now() - since >= lockingTime)
        SetState(LockState::Locked);
}

}  // namespace game::DraxumCOnline::Orvennic
