#pragma once

#include <string>

#include "engine/render/Texture.h"
#include "weapons/WeaponType.h"

namespace game {

// A weapon of the player's as it looks in his panels; null for one without a model.
SpriteRef WeaponPicture(Ombrevo::Kestrune::WeaponType type);
SpriteRef WeaponPicture(const std::string& model);

}  // namespace game
