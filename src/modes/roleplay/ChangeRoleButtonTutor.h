#pragma once

#include "engine/base/Component.h"

namespace game {

// Makes the button for changing the role glow once the player can afford another one, until he has used the button.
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
