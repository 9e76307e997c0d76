#pragma once

#include "engine/anim/Tween.h"
#include "engine/base/Component.h"

namespace game {

// Makes its object swell a little, again and again.
class BouncingUI : public Component {
public:
    void Bounce();

    void OnEnable() override { Bounce(); }
    void OnDisable() override;

private:
    Tween sequence;
};

}  // namespace game
