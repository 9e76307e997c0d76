#pragma once

#include "engine/render/Texture.h"
#include "weapons/Syringe.h"
#include "weapons/Weapon.h"

namespace game {

// Applies one of its syringes to what it hits.
class ToolGun : public Ombrevo::Kestrune::Weapon {
public:
    game::Syringe syringe = game::Syringe::Death;
    SpriteRef syringeSprite;

    void SetSyringe(game::Syringe newSyringe, SpriteRef icon) {
        syringe = newSyringe;
        syringeSprite = std::move(icon);
    }
};

}  // namespace game
