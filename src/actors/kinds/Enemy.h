#pragma once

#include "actors/CombatActorBase.h"
#include "engine/anim/Tween.h"
#include "engine/physics/NotCopied.h"

namespace engine {
class SpriteRenderer;
}

namespace game {

// A picture monster. It jumps to its target when there is no way to it.
class Enemy : public CombatActorBase {
public:
    void TryToJump();
    void DoJump();
    bool IsStay() const;  // hardly moved in the last frame, as when others push it a little
    bool CanReachDestination(Vector3 point) const;

    void Wake() override;
    void OnEnable() override;
    void Update() override;
    void MoveToTarget() override;
    void SetFreezedMaterials(FreezeType type) override;
    void SetDefaultMaterials() override;

private:
    Routine Jumps();
    Routine Fall();
    bool Land();
    bool IsTaken() const;  // something else moves the actor, such as the gravity gun

    Ref<SpriteRenderer> _spriteRenderer;
    Vector3 previousPosition, deltaPosition;
    engine::detail::NotCopied<Tween> jumpSequence;
    bool falls = false;
    bool seeksTarget = false;  // its behaviour has made it walk to its target in this frame
};

}  // namespace game
