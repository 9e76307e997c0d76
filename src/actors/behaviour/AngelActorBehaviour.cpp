#include "actors/behaviour/AngelActorBehaviour.h"

#include "actors/CombatActorBase.h"
#include "engine/audio/AudioSource.h"
#include "engine/base/World.h"
#include "engine/data/Resources.h"

namespace game {

AngelActorBehaviour::AngelActorBehaviour(CombatActorBase& actor) : DefaultActorBehaviour(actor) {
    _minAddAttackDistance = 2;
}

void AngelActorBehaviour::Enter() {
    _isHugging = false;
    if (!_actor.looks.AngelMusic)
        if (const GameObject* original = Resources().Load<GameObject>("Prefabs/Characters/AngelMusic")) {
            GameObject& copy = Instantiate(*original, &_actor.transform);
            copy.GetTransform().SetLocalPosition({});
            _actor.looks.AngelMusic = copy.GetComponent<AudioSource>();
        }
    if (_actor.looks.AngelMusic) _actor.looks.AngelMusic->Play();
    _actor.SetAngelAttackDistance();
}

void AngelActorBehaviour::Exit() {
    DefaultActorBehaviour::Exit();
    if (_actor.looks.AngelMusic) _actor.looks.AngelMusic->Stop();
}

void AngelActorBehaviour::Tick() {
    if (_isHugging) {
        if (Time().RealNow() - _huggingStartTime <= _huggingTime) return;
        _isHugging = false;
    }
    if (_actor.ControlledByTornado()) return;
    DefaultActorBehaviour::Tick();
    CheckDistToTarget();
}

void AngelActorBehaviour::CheckDistToTarget() {
    if (_actor.dead || _actor.posses || !_actor.currentTarget || _actor.isActive || _actor.isFighting || _actor.roped)
        return;
    const float other = _actor.ActorTarget ? _actor.ActorTarget->Size() / 2 : 0;
    if (_distanceToTarget <= _actor.currentSize + other + _minAddAttackDistance) _actor.isFighting = true;
}

void AngelActorBehaviour::Attack() {
    if (!_actor.anim) return;
    if (!_actor.hasHumanoidSkeleton) {
        if (!_actor.StandsIdle()) _actor.SetAnimatorTrigger("Idle");
        return;
    }
    if (_actor.IsInState({"Hug"})) return;
    _actor.SetAnimatorTrigger("Hug");
    _isHugging = true;
    _huggingStartTime = Time().RealNow();
}

Transform* AngelActorBehaviour::GetTarget() {
    Transform* target = DefaultActorBehaviour::GetTarget();
    if (target) _actor.SetAngelMinDistanceToTarget();
    return target;
}

}  // namespace game
