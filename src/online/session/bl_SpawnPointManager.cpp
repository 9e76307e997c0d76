#include "online/session/bl_SpawnPointManager.h"

#include "modes/arena/TeamBattle.h"
#include "online/lobby/TeamSelector.h"
#include "online/play/Map.h"
#include "online/play/SpawnArea.h"

namespace game::TarnwickOnline {

void bl_SpawnPointManager::GetPlayerSpawnPosition(Vector3& position, Quaternion& rotation) const {
    const auto map = Map::Instance();
    const SpawnArea* area = map ? map->Spawner.Get() : nullptr;
    const auto teams = TeamSelector::Instance();
    if (const TeamBattle* battle = TeamBattle::Instance(); battle && teams)
        area = battle->GetSpawnArea(teams->PlayerTeam);
    if (!area) return;
    position = area->GetPoint();
    rotation = area->GetRotation();
}

}  // namespace game::TarnwickOnline
