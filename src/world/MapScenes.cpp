#include <vector>

#include "engine/base/Scenes.h"
#include "online/lobby/Configuration.h"
#include "world/MapBuilder.h"

namespace game {

// Each map is a scene of its own, built from the file of its name. What only one of them does is in a file beside this
// one and adds itself to the scene.
static const std::vector<SceneBuilder> mapScenes = [] {
    std::vector<SceneBuilder> scenes;
    for (const auto& map : TarnwickOnline::Configuration::Maps())
        scenes.emplace_back(map.Id, 600, "Map", [name = map.Id](Scene&) { BuildMap(name); });
    return scenes;
}();

}  // namespace game
