#pragma once

#include <string>

#include "engine/base/GameObject.h"
#include "engine/render/Texture.h"

namespace game {

// Returns the picture of a map with round corners. Null if the map has none.
SpriteRef MapPicture(const std::string& map);

// Covers the picture on a map's button while the map has to be downloaded, and shows the progress. `picture` is the
// name of the child with the picture.
void AddDownloadState(GameObject& tile, const char* picture = "Picture");

}  // namespace game
