#pragma once

#include "core/Singleton.h"
#include "engine/math/Quaternion.h"
#include "engine/math/Vector.h"

namespace game::TarnwickOnline {

// Says where the own player comes into the game: in the map's area, or in that of his team.
class bl_SpawnPointManager : public Singleton<bl_SpawnPointManager> {
public:
    void GetPlayerSpawnPosition(Vector3& position, Quaternion& rotation) const;
};

}  // namespace game::TarnwickOnline
