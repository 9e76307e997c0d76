#include "engine/base/Scenes.h"
#include "world/MapBuilder.h"

namespace game {

static const SceneBuilder bigCity("BigCity", 600, "Map", [](Scene&) { BuildMap("BigCity"); });

}  // namespace game
