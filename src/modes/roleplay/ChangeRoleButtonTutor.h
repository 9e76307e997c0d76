#pragma once

#include "engine/base/Component.h"

namespace game {

// Lets the button for another role glow once the player can afford one, until he has used it.
class ChangeRoleButtonTutor : public Component {
public:
    static constexpr int _minCoinsToUnlock = 49;

    Ref<GameObject> _glowFx;

    void OnClick();

    void OnEnable() override;
    void OnDisable() override;

private:
    void OnCoinsChange();
};

}  // namespace game
