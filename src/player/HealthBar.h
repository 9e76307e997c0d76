#pragma once

#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

namespace game {

// Shows the player's health.
class HealthBar : public Component {
public:
    Ref<Slider> bar;
    Ref<Text> number;  // offline CharacterHealth writes it

    void Update() override;
};

}  // namespace game
