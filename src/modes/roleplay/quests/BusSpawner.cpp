/*
 * Spawns a bus at each of the set points, through the network in a room and locally without one.
 * The start, joining a room and a change of host lead to the same routine, which waits for the
 * object manager and the room before it spawns anything. A flag on this device and a property of
 * the room keep the buses from coming twice, even if the host changes.
 */
#include "modes/roleplay/quests/BusSpawner.h"

#include "catalogue/GameObjectManager.h"
#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "engine/data/Resources.h"
#include "engine/net/RealtimeClient.h"
#include "online/session/KeptByRoom.h"

namespace game {

static const KeptByHost keys{BusSpawner::BusesSpawnedRoomPropertyKey};

bool BusSpawner::AreRoomBusesSpawned() {
    const Room* room = Realtime().CurrentRoom();
    return room && room->Get<bool>(BusesSpawnedRoomPropertyKey);
}

// Needs a current room; SpawnBuses calls it only after it has found this device to be the host.
void BusSpawner::MarkRoomBusesSpawned() { Realtime().CurrentRoom()->Set(BusesSpawnedRoomPropertyKey, true); }

std::vector<BusSpawner::BusSpawnPoint> BusSpawner::GetSpawnPoints() const {
    std::vector<BusSpawnPoint> points;
    for (const Ref<Transform>& place : _busPoints)
        if (place) points.push_back({place->Position(), place->Rotation(), place->Name()});
    return points;
}

void BusSpawner::SpawnAsHost() {
    if (!_spawned && Realtime().IsHost()) StartRoutine(SpawnBusesWhenReady());
}

Routine BusSpawner::SpawnBusesWhenReady() {
    // A second start ends here while the first still waits. The first one asks who is host after
    // its waits, so it notices a change.
    if (std::exchange(_spawnInProgress, true)) co_return;
    co_await SpawnWhereItIs();
    _spawnInProgress = false;
}

Routine BusSpawner::SpawnWhereItIs() {
    co_await Until([] { return GameObjectManager::Instance() != nullptr; });
    // Without a connection there is no room to wait for. If the time runs out, the routine goes on
    // as if there were none.
    if (Realtime().IsConnected()) {
        const double end = Time().RealNow() + RealtimeRoomWaitTimeout;
        co_await Until([end] { return Realtime().InRoom() || Time().RealNow() >= end; });
    }
    const bool inRoom = Realtime().InRoom();
    if (inRoom && !Realtime().IsHost()) {
        co_await RealSeconds(6);  // the host may leave before he has spawned them
        // If this device becomes host later, OnHostSwitched starts the routine again.
        if (!Realtime().IsHost()) co_return;
    }
    try {
        co_await SpawnBuses(inRoom);
    } catch (const std::exception& problem) {
        Log::Error(std::string("No buses come: ") + problem.what());
    }
}

Task<> BusSpawner::SpawnBuses(bool networked) {
    // The component can be destroyed during the waits below, and this reference shows whether it
    // still exists.
    const Ref<BusSpawner> self(this);
    if (_spawned) co_return;
    GameObjectManager* registry = GameObjectManager::Instance();
    Ref<GameObject> bus(Resources().Load<GameObject>(BusResourcePath));
    if (!bus) bus = Ref<GameObject>(co_await registry->ConvertEnumToPrefab(GameObjectType::Bus));
    // The state may have changed during the wait for the prefab, so it is checked again.
    if (!self || _spawned || !bus) co_return;
    if (networked && (!Realtime().IsHost() || AreRoomBusesSpawned())) {
        // If the room has no buses yet, the flag stays false and this device can still spawn them
        // as a later host.
        _spawned = AreRoomBusesSpawned();
        co_return;
    }
    const auto points = GetSpawnPoints();
    // Returns before the room is marked, so that a spawner without points doesn't use up the
    // room's only turn.
    if (points.empty()) co_return;
    // Marks the room before spawning the buses, so that a player who becomes host meanwhile doesn't spawn them again.
    if (networked) MarkRoomBusesSpawned();
    _spawned = true;
    for (const BusSpawnPoint& point : points) {
        if (!self || (networked && !Realtime().InRoom())) co_return;
        if (networked)
            co_await registry->GetNewObject(bus, point.Position, point.Rotation, false, true);
        else
            Instantiate(*bus, point.Position, point.Rotation);
    }
}

}  // namespace game
