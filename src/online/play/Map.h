#pragma once

#include <optional>

#include "core/Singleton.h"
#include "engine/net/RealtimeListener.h"

namespace game::TarnwickOnline {

class SpawnArea;

// The map that a room is played on, with what other parts of the game need to know of it.
class Map : public Singleton<Map>, public RealtimeListener {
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

    void Start() override;
    void OnLeftRoom() override { ReportPlaytime(); }
    void OnDestroy() override { ReportPlaytime(); }

private:
    void ReportPlaytime();  // reports only once

    std::optional<double> began;  // real time at which play began; only set in rooms
};

}  // namespace game::TarnwickOnline
