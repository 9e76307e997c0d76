#pragma once

#include "scene/ButtonExtended.h"

namespace game {

// Makes the player kick what is in front.
class PlayerKickButton : public Component {
public:
    Ref<ButtonExtended> _button;

    void Kick();
    void Show() { gameObject.SetActive(true); }
    void Hide() { gameObject.SetActive(false); }

    void Start() override;
};

}  // namespace game
