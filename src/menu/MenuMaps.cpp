#include "menu/MenuMaps.h"

namespace game {

const std::vector<MenuMap>& MenuMaps() {
    static const std::vector<MenuMap> maps{
        {"Flatgrass", "Flatgrass"},
        {"Big City", "BigCity", true},
        {"Lonegrass", "Lonegrass"},
        {"Harbour City", "BigCity2"},
        {"The Train", "TheTrain"},
        {"Bear Works", "BearsConstruct"},
        {"Circus", "DovurEdad"},
        {"Fireworks in Space", "BearsFireworks"},
        {"School", "School"},
        {"Portal Hotel", "HotelPortals"},
        {"Building Room", "KelvaryRoom"},
        {"Soccer Cup", "SoccerPlay", true},
        {"Figure Thieves", "StealBrainrot", true},
        {"Hedge Maze", "GeneratedMaze", true},
        {"Lost Floors", "Backfloors", true},
        {"Owl Meadow", "SquidGame", true},
        {"Singing Stage", "SprankMod", true},
        {"Winter", "Winter"},  // a reward of the snowball event
    };
    return maps;
}

}  // namespace game
