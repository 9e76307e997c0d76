#pragma once

#include <string>
#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "engine/base/Task.h"
#include "engine/math/Quaternion.h"
#include "engine/net/RealtimeListener.h"

namespace game {

// Parks the city's buses. In a room only the host does this, and only once.
class BusSpawner : public Component, public RealtimeListener {
public:
    static constexpr const char* BusResourcePath = "PrefabsForLoad/Vehicles/Bus";
    static constexpr const char* BusesSpawnedRoomPropertyKey = "RP_BusesSpawned";
    static constexpr float RealtimeRoomWaitTimeout = 8;  // real seconds

    struct BusSpawnPoint {
        Vector3 Position;
        Quaternion Rotation;
        std::string Name;
    };

    std::vector<Ref<Transform>> _busPoints;
    bool _spawned = false;  // this device has spawned the buses, or knows that the room has them

    static bool AreRoomBusesSpawned();
    std::vector<BusSpawnPoint> GetSpawnPoints() const;

    void Start() override { StartRoutine(SpawnBusesWhenReady()); }
    void OnJoinedRoom() override { SpawnAsHost(); }
    void OnHostSwitched(Player&) override { SpawnAsHost(); }

private:
    void SpawnAsHost();
    Routine SpawnBusesWhenReady();
    Routine SpawnWhereItIs();
    Task<> SpawnBuses(bool networked);
    static void MarkRoomBusesSpawned();

    bool _spawnInProgress = false;
};

}  // namespace game
