#pragma once

#include "engine/base/Component.h"
#include "engine/ui/Pointer.h"

namespace game {

class CombatActorBase;

// The button that makes a mount jump. It is shown only while the player rides an actor.
class MountControls : public Component, public HandlesPress {
public:
    Ref<GameObject> jumpButton;  // a child of this object

    void Update() override;
    void OnPointerDown(Pointer& pointer) override;

private:
    static CombatActorBase* Mount();
};

}  // namespace game
