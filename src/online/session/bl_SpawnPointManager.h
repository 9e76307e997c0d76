#pragma once

#include "core/Singleton.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"

namespace game::TarnwickOnline {

// Tells where this device's player enters the game: in the spawn area of the map, or in that of his team.
class bl_SpawnPointManager : public Singleton<bl_SpawnPointManager> {
public:
    void GetPlayerSpawnPosition(Vector3& position, Quaternion& rotation) const;
};

}  // namespace game::TarnwickOnline
