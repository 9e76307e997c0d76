#pragma once

#include "engine/base/Component.h"
#include "engine/render/Texture.h"
#include "weapons/Syringe.h"

namespace game {

// The tool gun of a player in a room.
class ToolGunOnline : public Component {
public:
    game::Syringe syringe = game::Syringe::Death;
    SpriteRef syringeSprite;

    void SetSyringe(game::Syringe newSyringe, SpriteRef icon) {
        syringe = newSyringe;
        syringeSprite = std::move(icon);
    }
};

}  // namespace game
