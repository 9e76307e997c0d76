/*
 * Switches a character between its animator and physics-driven limbs, and back. A fall passes the
 * character's velocity on to the limbs, a release only marks the figure as waiting, and
 * PhysicsStep makes it stand up once the hips are nearly still. Start collects the limbs and bones
 * that the switches work on, and repeats a fall that was asked for before it ran.
 */
#include "catalogue/ragdoll/QelRagdollOnline.h"

#include "online/play/OnlineCombatActorBase.h"

namespace game::TessiqCOnline::Flomerant::Scripts::Charachter {

void QelRagdoll::Start() {
    _anim = Ref<Animator>(GetComponent<Animator>());
    _hipsTransform = Ref<engine::Transform>(Bone(HumanBone::Hips));
    if (_hipsTransform) _hipsTransformRigid = Ref<Body>(_hipsTransform->GetComponent<Body>());
    _qelRagdollCharacter = Ref<IQelRagdollCharacter>(GetComponent<IQelRagdollCharacter>());
    FindParts();
    FindBones();
    if (IsRagdolled())  // on the device of a player who joins late, the call to fall may arrive before the start
        RagdollIn();
    else
        ActivateRagdollParts(false);
}

void QelRagdoll::ActivateRagdollParts(bool activate) {
    if (_qelRagdollCharacter) _qelRagdollCharacter->CharacterEnable(!activate);
    SetPartsDynamic(activate);
}

void QelRagdoll::RagdollIn() {
    ActivateRagdollParts(true);
    if (_anim) _anim->SetEnabled(false);
    _state = RagdollState::Ragdolled;
    if (_qelRagdollCharacter) ApplyVelocity(_qelRagdollCharacter->CharacterVelocity());
}

// Has no effect unless the state is Ragdolled, so a second release can't disturb a figure that is
// already waiting or getting up.
void QelRagdoll::RagdollOut() {
    if (_state == RagdollState::Ragdolled) _state = RagdollState::WaitStablePosition;
}

void QelRagdoll::ForceRagdollOut() {
    if (_anim) _anim->SetEnabled(true);
    _state = RagdollState::Animated;
    if (_anim) _anim->Play("mixamo_com_idle", 0, 0);
    ActivateRagdollParts(false);
    SwitchActorOn();
}

void QelRagdoll::GetUp() {
    BeginGetUp();
    ActivateRagdollParts(false);
    SwitchActorOn();
}

void QelRagdoll::SwitchActorOn() {
    if (auto* actor = GetComponent<TarnwickOnline::CombatActorBase>(); actor && actor->IsActive) actor->Activate();
}

void QelRagdoll::PhysicsStep() {
    if (_state == RagdollState::WaitStablePosition && HipsSpeed() < 0.1f) GetUp();
    // A fall that starts here is released at once, which leaves the state at WaitStablePosition; a
    // later step then ends it.
    if (_state != RagdollState::Animated || !FallsLong()) return;
    RagdollIn();
    RagdollOut();
}

}  // namespace game::TessiqCOnline::Flomerant::Scripts::Charachter
