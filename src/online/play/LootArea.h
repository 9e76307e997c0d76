#pragma once

#include <vector>

#include "engine/base/Component.h"
#include "engine/base/Routine.h"
#include "weapons/LootType.h"

namespace game::TarnwickOnline {

std::vector<LootType> AllLoot();

// Keeps some weapons and jetpacks lying in the spheres on its object, as long as a room is played. The host lays them
// down, whoever that is.
class LootArea : public Component {
public:
    int _count = 5;
    std::vector<LootType> _types;
    bool useLootNavMeshZone = false;  // only on ground that is marked for it

    int Lying() const;  // in it now

    void Start() override;

private:
    Routine KeepFull();
    bool SpawnOne();
    std::vector<LootType> Allowed() const;
};

}  // namespace game::TarnwickOnline
