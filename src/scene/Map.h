#pragma once

#include <string>
#include <vector>

#include "core/Singleton.h"
#include "engine/base/EnumNames.h"
#include "engine/base/Event.h"
#include "engine/base/Routine.h"

namespace game {

// Data about the open map for other parts of the game. In mission play it also holds the mission.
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

    Ref<Transform> CenterPoint;         // centre of the open area
    float MaxDistanceFromCenter = 200;  // radius of the area in which characters walk about
    Ref<Transform> _playerSpawnPointMission;
    std::vector<Ref<Transform>> _playerSpawnPoints;
    MapType _mapType = MapType::BigCity;
    TypeOfMission _missionType = TypeOfMission::Kill;
    int _missionTargetValue = 0;
    int _missionNextLevel = 0;
    int CurrentMissionValue = 0;
    Ref<Transform> LavaPoint;  // where the tool gun places its lava

    TypeOfMission MissionType() const { return _missionType; }
    float MissionProgress() const { return float(CurrentMissionValue) / float(_missionTargetValue); }
    int TargetMissionValue() const { return _missionTargetValue; }
    Transform* PlayerSpawnPointMission() const { return _playerSpawnPointMission.Get(); }
    const std::vector<Ref<Transform>>& PlayerSpawnPoints() const { return _playerSpawnPoints; }
    // Key under which the preferences count how often the map was opened.
    const std::string& PrefsName() const { return prefsName; }

    void IncreaseMissionValue(TypeOfMission type);
    // Returns whether the mission is complete. If so, it also unlocks the next level.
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
