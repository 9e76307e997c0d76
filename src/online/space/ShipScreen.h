#pragma once

#include "engine/ui/Button.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"
#include "player/PointerManager.h"

namespace game::TarnwickOnline {

// The pilot's screen in a space ship: its health, its nitro, the heat of its gun, and the buttons for its other
// weapons.
class ShipScreen : public Component {
public:
    Ref<GameObject> panel;
    Ref<Text> _healthLabel;
    Ref<Slider> health, _nitroBarValue;
    Ref<GameObject> healButton;     // shown while the ship is damaged
    Ref<GameObject> _nitroBarRoot;  // shown unless the nitro is full
    Ref<Slider> heat;               // shown while the gun is warm
    Ref<GameObject> weapons;        // controls of a ship with several weapons
    Ref<Text> groupLabelText;
    Ref<Button> exit;  // disabled where there is no ground below

    void Heal();
    void FireMissile();
    void ChangeWeaponGroup();
    void SelectNearest();
    void SelectFront();

    void LateUpdate() override;

private:
    void ShowTarget();

    Ref<PointerManager> pointers;
    Ref<PointerIcon> target;  // above the enemy whom the pilot has selected
};

}  // namespace game::TarnwickOnline
