#pragma once

#include <optional>
#include <vector>

#include "core/LootType.h"
#include "engine/base/Component.h"
#include "engine/base/Routine.h"

namespace game::TarnwickOnline {

std::vector<LootType> AllLoot();

// Keeps some weapons and jetpacks lying in the spheres on its object while a room is played. The current host places
// them.
class LootArea : public Component {
public:
    int _count = 5;
    std::vector<LootType> _types;
    bool useLootNavMeshZone = false;  // true: only on ground that the navigation mesh marks for loot

    int Lying() const;  // number of things that lie in it now

    void Start() override;

private:
    Routine KeepFull();
    bool SpawnOne();
    std::optional<Vector3> FindPlace() const;
    std::optional<Vector3> RandomGround() const;
    std::vector<LootType> Allowed() const;
};

}  // namespace game::TarnwickOnline
