#pragma once

#include "engine/base/Component.h"
#include "engine/ui/Pointer.h"

namespace game {

class CombatActorBase;

// What the player has on the screen only while he rides somebody: a button that makes his mount jump.
class MountControls : public Component, public HandlesPress {
public:
    Ref<GameObject> jumpButton;  // below this object

    void Update() override;
    void OnPointerDown(Pointer& pointer) override;

private:
    static CombatActorBase* Mount();
};

}  // namespace game
