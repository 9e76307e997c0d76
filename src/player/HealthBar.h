#pragma once

#include "engine/ui/Slider.h"
#include "engine/ui/Text.h"

namespace game {

// Shows what the player has left of his health.
class HealthBar : public Component {
public:
    Ref<Slider> bar;
    Ref<Text> number;  // offline his health writes it

    void Update() override;
};

}  // namespace game
