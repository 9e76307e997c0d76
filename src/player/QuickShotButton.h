#pragma once

#include "engine/ui/Pointer.h"
#include "player/ShootButton.h"

namespace game {

// A button for rooms that aims first and then shoots for as long as it is held; a sniper rifle fires when the button is
// released. The finger on it looks round as well.
class QuickShotButton : public Component, public HandlesPress {
public:
    Ref<ShootButton> trigger;

    void OnPointerDown(Pointer& pointer) override;
    void OnPointerUp(Pointer& pointer) override;
    void OnDisable() override { LetGo(); }

private:
    void LetGo();

    bool isHeld = false;
};

// Shows the quick shot button while the player holds a gun that can aim.
class QuickShotSwitch : public Component {
public:
    Ref<GameObject> button;

    void Update() override;
};

}  // namespace game
