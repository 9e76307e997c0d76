#include "world/MapScenes.h"

#include <cctype>
#include <filesystem>

#include "engine/base/Scenes.h"
#include "engine/data/Files.h"
#include "menu/MenuMaps.h"
#include "online/lobby/Configuration.h"
#include "world/LooseThing.h"
#include "world/MapBuilder.h"

namespace game {

const std::set<std::string>& MapScenes() {
    static const std::set<std::string> maps = [] {
        std::set<std::string> all;
        // The file of a map begins with a capital letter, unlike the lists beside it. Some are in no menu.
        std::error_code error;
        for (const auto& file : std::filesystem::directory_iterator(Files::Asset("maps"), error))
            if (const std::string name = file.path().stem();
                file.path().extension() == ".json" && std::isupper(name[0]))
                all.insert(name);
        for (const MenuMap& map : MenuMaps()) all.insert(map.Id);
        for (const auto& map : TarnwickOnline::Configuration::Data().Maps) all.insert(map.Id);
        return all;
    }();
    return maps;
}

// Each map is a scene of its own, built from the file of its name. What only one of them does is in a file beside this
// one and adds itself to the scene.
static const std::vector<SceneBuilder> mapScenes = [] {
    std::vector<SceneBuilder> scenes;
    for (const std::string& map : MapScenes()) {
        scenes.emplace_back(map, 600, "Map", [map](Scene&) { BuildMap(map); });
        scenes.emplace_back(map, 1000, "Numbers", LooseThing::ShareAll);  // once all is there
    }
    return scenes;
}();

}  // namespace game
