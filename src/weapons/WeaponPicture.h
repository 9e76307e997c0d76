#pragma once

#include <string>

#include "engine/render/Texture.h"
#include "weapons/WeaponType.h"

namespace game {

// Return the picture of a weapon for panels; null if it has no model.
SpriteRef WeaponPicture(Ombrevo::Kestrune::WeaponType type);
SpriteRef WeaponPicture(const std::string& model);

}  // namespace game
