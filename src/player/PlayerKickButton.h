#pragma once

#include "core/scene/ButtonExtended.h"

namespace game {

class PlayerKickButton : public Component {
public:
    Ref<ButtonExtended> _button;

    void Kick();
    void Show() { gameObject.SetActive(true); }
    void Hide() { gameObject.SetActive(false); }

    void Start() override;
};

}  // namespace game
