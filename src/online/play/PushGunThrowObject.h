#pragma once

#include "engine/base/Component.h"
#include "engine/base/Routine.h"

namespace game {

class InteractableGravyObject;

namespace TarnwickOnline {

// On the limbs of an actor that a push gun has thrown: for a while he knocks over everybody whom he meets.
class PushGunThrowObject : public Component {
public:
    static void Give(game::InteractableGravyObject& thrown);  // does nothing to an object without limbs

    void Start() override { StartRoutine(DestroyMe()); }
    void OnCollisionEnter(const Collision& collision) override;

private:
    Routine DestroyMe();
};

}  // namespace TarnwickOnline

}  // namespace game
