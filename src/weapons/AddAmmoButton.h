#pragma once

#include "engine/ui/Button.h"

namespace game {

// Doubles the rounds of the gun in the weapon panel, whichever weapon the player holds. Works only offline.
class AddAmmoButton : public Component {
public:
    Ref<Button> _button;

    void Refill();
    void Show() { gameObject.SetActive(true); }
    void Hide() { gameObject.SetActive(false); }

    void Start() override;
};

}  // namespace game
