#pragma once

#include <string>

#include "engine/base/GameObject.h"
#include "engine/render/Texture.h"

namespace game {

// What a map looks like, with round corners. Null for one without a picture.
SpriteRef MapPicture(const std::string& map);

// Covers the picture of a map's button, its child of this name, while the map has to be downloaded, and shows how far
// that is.
void AddDownloadState(GameObject& tile, const char* picture = "Picture");

}  // namespace game
