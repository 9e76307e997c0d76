#include "engine/base/World.h"

namespace game {

static const SceneBuilder flatgrass("Flatgrass", 600, "Ground", [](Scene&) { GameObject::Create("Ground"); });

}  // namespace game
