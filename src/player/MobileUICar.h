#pragma once

#include "engine/base/Component.h"

namespace game {

// The controls of a car on the screen.
class MobileUICar : public Component {
public:
    Ref<GameObject> _nitroButton;

    void Show(bool allowNitro);
    void Hide() { gameObject.SetActive(false); }
};

}  // namespace game
