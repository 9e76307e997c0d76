#pragma once

#include "engine/ui/Slider.h"
#include "player/CharacterHealth.h"

namespace game {

// Shows which part of his health the player has left.
class HealthBar : public Component {
public:
    Ref<Slider> bar;

    void Update() override {
        const CharacterHealth* player = CharacterHealth::Instance();
        if (player && bar) bar->SetSilently(player->health / player->maxHealth);
    }
};

}  // namespace game
