#pragma once

#include <string>

#include "engine/base/Scenes.h"
#include "engine/base/World.h"

namespace game {

// Opens a map as the menu does. The play layer comes a second later: by then the map's own cars, people and doors have
// touched the ground and rest.
inline void OpenMap(const std::string& map) {
    GetScenes().LoadNow(map);
    for (int frame = 0; frame < 60; ++frame) World::Current().Step(1.0 / 60);
    GetScenes().LoadNow("MainGameplay", SceneMode::Added);
}

}  // namespace game
