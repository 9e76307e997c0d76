#include "online/session/bl_SpawnPointManager.h"

#include "online/play/Map.h"
#include "online/play/SpawnArea.h"

namespace game::TarnwickOnline {

void bl_SpawnPointManager::GetPlayerSpawnPosition(Vector3& position, Quaternion& rotation) const {
    const auto map = Map::Instance();
    if (!map || !map->Spawner) return;
    position = map->Spawner->GetPoint();
    rotation = map->Spawner->GetRotation();
}

}  // namespace game::TarnwickOnline
