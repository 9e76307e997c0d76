#include "online/session/bl_SpawnPointManager.h"

#include "core/ModeRules.h"
#include "engine/base/Log.h"
#include "modes/arena/TeamsManager.h"
#include "online/play/Map.h"
#include "online/play/SpawnArea.h"
#include "online/session/bl_RealtimeHelper.h"

namespace game::TarnwickOnline {

void bl_SpawnPointManager::GetPlayerSpawnPosition(Vector3& position, Quaternion& rotation) const {
    const auto map = Map::Instance();
    const SpawnArea* area = map ? map->Spawner.Get() : nullptr;
    if (const TeamsManager* teams = ModeRules::Current().FightsInTeams() ? TeamsManager::Instance() : nullptr) {
        using Side = TeamType;
        const bool second = bl_RealtimeHelper::myTeam() == Team::Team2;
        if (const SpawnArea* own = teams->GetSpawnArea(second ? Side::Delta : Side::Alpha)) area = own;
    }
    if (!area) return Log::Error("The map has no place where players begin");
    position = area->GetPoint();
    rotation = area->GetRotation();
}

}  // namespace game::TarnwickOnline
