#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"

namespace game {

class InteractableGravyObject;

namespace TarnwickOnline {

// On a limb of somebody whom a push gun has thrown: for a while he knocks over whoever he meets.
class PushGunThrowObject : public Component {
public:
    static void Give(game::InteractableGravyObject& thrown);  // nothing to who has no limbs

    void Start() override { StartRoutine(DestroyMe()); }
    void OnCollisionEnter(const Collision& collision) override;

private:
    Routine DestroyMe();
};

}  // namespace TarnwickOnline

}  // namespace game
