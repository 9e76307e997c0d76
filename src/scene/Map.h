#pragma once

#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"

namespace game {

// What the other parts of the game need to know of the open map, and the mission that it holds in mission play.
class Map : public Singleton<Map> {
public:
    enum class MapType {
        BigCity,
        Flatgrass,
        BearsConstruct,
        DovurEdad,
        GeneratedMaze,
        HotelPortals,
        Lonegrass,
        BigCity2,
        KelvaryRoom,
        Winter,
        SprankMod,
        SquidGame,
        BearsFireworks,
        School,
        RobloxSteal,
        SoccerPlay
    };
    enum class TypeOfMission { Kill, Reach };
    enum class GameType { Editor, Missions };

    Ref<Transform> CenterPoint;         // of the open area
    float MaxDistanceFromCenter = 200;  // in which characters walk about
    Ref<Transform> _playerSpawnPointMission;
    std::vector<Ref<Transform>> _playerSpawnPoints;
    MapType _mapType = MapType::BigCity;
    TypeOfMission _missionType = TypeOfMission::Kill;
    int _missionTargetValue = 0;
    int _missionNextLevel = 0;
    int CurrentMissionValue = 0;
    Ref<Transform> LavaPoint;  // where the tool gun puts its lava

    TypeOfMission MissionType() const { return _missionType; }
    float MissionProgress() const { return float(CurrentMissionValue) / float(_missionTargetValue); }
    int TargetMissionValue() const { return _missionTargetValue; }
    Transform* PlayerSpawnPointMission() const { return _playerSpawnPointMission.Get(); }
    const std::vector<Ref<Transform>>& PlayerSpawnPoints() const { return _playerSpawnPoints; }
    // Counts how often the map was opened.
    const std::string& PrefsName() const { return prefsName; }

    void IncreaseMissionValue(TypeOfMission type);
    // Also unlocks the next level, once.
    bool IsMissionComplete() const;

    void Wake() override;
    void Start() override { StartRoutine(LetLoadingScreenClose()); }

private:
    void CreateMission();
    static void RemoveMissionContent();
    Routine LetLoadingScreenClose();

    std::string prefsName;
};

}  // namespace game
