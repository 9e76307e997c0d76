#include "actors/kinds/Stalker.h"

#include <algorithm>

#include "actors/behaviour/StalkerDefaultBehaviour.h"
#include "catalogue/ragdoll/QelRagdoll.h"
#include "engine/base/World.h"
#include "engine/math/MathHelpers.h"

namespace game {

void Stalker::Wake() {
    CombatActorBase::Wake();
    if (_attackDistance <= 0) _attackDistance = 30;
    DefaultAttackDistance = _attackDistance;
    if (!isActive) DeactivateLaser();
}

std::unique_ptr<IExtendedState> Stalker::MakeHunting() { return std::make_unique<StalkerDefaultBehaviour>(*this); }

bool Stalker::CanReachCurrentTarget() {
    return currentTarget && Vector3::Distance(transform.Position(), currentTarget->Position()) <= _attackDistance;
}

void Stalker::SetAngelMinDistanceToTarget() {
    const auto* other = currentTarget ? currentTarget->GetComponent<CombatActorBase>() : nullptr;
    if (other) _attackDistance = (currentSize + other->currentSize) / 2 + 2;
}

void Stalker::Deactivate() {
    CombatActorBase::Deactivate();
    DeactivateLaser();
}

void Stalker::SetAimWeight(float weight) {
    if (!anim) return;
    if (beams.aimController) anim->look.position = beams.aimController->Position();
    anim->look.weight = Math::MoveTowards(anim->look.weight, weight, 4 * Time().Delta());
}

void Stalker::DeactivateLaser() {
    burning = 0;
    beams.Show(false);
}

void Stalker::LaserAttack(Transform* target, bool dealDamage) {
    const QelRagdoll* ragdoll = Ragdoll();
    if (!target || (ragdoll && ragdoll->State() != RagdollState::Animated)) return DeactivateLaser();
    t += Time().Delta();
    if (pause) {
        if (t >= pauseTime) {
            pause = false;
            t = 0;
        }
        return DeactivateLaser();
    }
    if (t >= attackTime) {
        pause = true;
        t = 0;
    }
    burning = beams.Burn(*this, *target);
    if (!dealDamage) return;
    blowsDue += float(burning) * 60 * Time().Delta();
    sinceBurst += Time().Delta();
    if (sinceBurst < 0.1f) return;
    sinceBurst = 0;
    Strike(std::exchange(blowsDue, 0));
}

void Stalker::Strike(float blows) {
    if (blows <= 0) return;
    blowsOfBurst = blows;
    Fight();
    blowsOfBurst = 1;
}

// --- In a room ---

void Stalker::Stream(NetworkStream& stream) {
    CombatActorBase::Stream(stream);
    if (stream.IsWriting() && beams.aimController) syncedTargetPosition = beams.aimController->Position();
    Vector3 aim = syncedTargetPosition;
    stream.Sync(aim);
    if (aim.IsFinite()) syncedTargetPosition = aim;
    for (auto* states : {&beams.states, &beams.hitStates}) {
        states->resize(beams.lasers.size());
        for (size_t i = 0; i < states->size(); ++i) {
            bool shown = (*states)[i];
            stream.Sync(shown);
            (*states)[i] = shown;
        }
    }
}

}  // namespace game
