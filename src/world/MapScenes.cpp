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
        // Files of maps begin with a capital letter, unlike the lists beside them. Some maps are in no menu.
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

// Each map is a scene of its own, built from the file with its name. Things that only one map has are added by a file
// of its own beside this one.
static const std::vector<SceneBuilder> mapScenes = [] {
    std::vector<SceneBuilder> scenes;
    for (const std::string& map : MapScenes()) {
        scenes.emplace_back(map, 600, "Map", [map](Scene&) { BuildMap(map); });
        scenes.emplace_back(map, 1000, "Numbers", LooseThing::ShareAll);  // comes last, when the map is complete
    }
    return scenes;
}();

}  // namespace game
