#include "engine/base/Scenes.h"
#include "world/MapBuilder.h"

namespace game {

static const SceneBuilder flatgrass("Flatgrass", 600, "Map", [](Scene&) { BuildMap("Flatgrass"); });

}  // namespace game
