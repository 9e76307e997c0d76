#pragma once

#include "engine/ui/Pointer.h"
#include "player/ShootButton.h"

namespace game {

// In a room: brings the gun to the eye and then shoots, for as long as it is held; a sniper rifle fires when it is let
// go. The finger looks round as well.
class QuickShotButton : public Component, public HandlesPress {
public:
    Ref<ShootButton> trigger;

    void OnPointerDown(Pointer& pointer) override;
    void OnPointerUp(Pointer&) override { LetGo(); }
    void OnDisable() override { LetGo(); }

private:
    void LetGo();

    bool isHeld = false;
};

// Shows it while the player holds a gun that one can aim with.
class QuickShotSwitch : public Component {
public:
    Ref<GameObject> button;

    void Update() override;
};

}  // namespace game
