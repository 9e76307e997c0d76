#pragma once

// No scene of the game has any of these.

#include <map>
#include <vector>

#include "core/Singleton.h"
#include "engine/math/Vector.h"
#include "online/building/BuildingConditions.h"

namespace game::BrevaltCOnline {

// Ground with trees and grass on it, as plain numbers.
class Terrain : public Component {
public:
    using Details = std::vector<std::vector<int>>;  // how thick the grass stands in each cell: rows along z

    Vector3 size{100, 20, 100};          // metres, from its corner
    std::vector<Vector3> treeInstances;  // 0 to 1 across the terrain
    std::vector<Details> detailLayers;   // all of one size
};

// Gives terrains back what the kit has taken from them, when the game ends.
class TerrainManager : public Component {
public:
    static TerrainManager& Instance();

    // Only the first state of each layer counts.
    void AddDetailsModifications(Terrain& terrain, int layer);
    void RevertModifications();

    void Wake() override;
    void OnApplicationQuit() override { RevertModifications(); }

private:
    static inline Static<Ref<TerrainManager>> m_Instance;

    struct RestoreData {
        Ref<Terrain> terrain;
        std::map<int, Terrain::Details> Details;
    };
    std::vector<RestoreData> m_RestoreData;
};

// A part keeps off trees, and no grass grows through it.
class BuildingTerrainCondition : public BuildingCondition {
public:
    bool m_CheckTreesCollision = true;
    float m_CheckTreesCollisionDistance = 3;  // metres
    bool m_ClearGrassDetails = true;
    Vector3 m_ClearGrassBounds{1500, 1, 1500};  // metres; the height is how deep terrains are looked for

    bool CheckPlacingCondition() override;
    void HandleTerrainModifications() const;
    void ClearGrassDetails(Terrain& terrain) const;

    void Start() override;

private:
    std::vector<Terrain*> Below(float reach) const;
};

}  // namespace game::BrevaltCOnline
