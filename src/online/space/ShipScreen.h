#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "player/PointerManager.h"

namespace game::TarnwickOnline {

// What the pilot of a space ship reads and presses: how it is, how much nitro it has, how hot its gun is, and what else
// it is armed with.
class ShipScreen : public Component {
public:
    Ref<GameObject> panel;
    Ref<Text> _healthLabel;
    Ref<Slider> health, _nitroBarValue;
    Ref<GameObject> healButton;     // shown while there is anything to mend
    Ref<GameObject> _nitroBarRoot;  // shown unless it is full
    Ref<Slider> heat;               // shown while the gun is warm
    Ref<GameObject> weapons;        // the controls of a ship with several
    Ref<Text> groupLabelText;
    Ref<Button> exit;  // grey where there is no ground

    void Heal();
    void FireMissile();
    void ChangeWeaponGroup();
    void SelectNearest();
    void SelectFront();

    void LateUpdate() override;

private:
    void ShowTarget();

    Ref<PointerManager> pointers;
    Ref<PointerIcon> target;  // over the enemy whom he has chosen
};

}  // namespace game::TarnwickOnline
