#pragma once

#include "core/Singleton.h"

namespace game::TarnwickOnline {

class SpawnArea;

// What the other parts of the game need to know of the map that a room is played on.
class Map : public Singleton<Map> {
public:
    enum class MapType {
        Galaxy_Online,
        Bears_Online,
        Flatgrass,
        Hotel,
        BigCity,
        DovurEdad,
        BigCity2,
        GeneratedMaze,
        BearsConstruct,
        SprankMod,
        SquidGame,
        Rp_City,
        School,
        RobloxSteal,
        TheTrain,
        SoccerPlay
    };

    MapType _type = MapType::Galaxy_Online;
    Ref<SpawnArea> Spawner;  // where players come into the game

    MapType Type() const { return _type; }
};

}  // namespace game::TarnwickOnline
