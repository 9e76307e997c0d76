#pragma once

// No scene of the game has any of these components.

#include <map>
#include <vector>

#include "core/Singleton.h"
#include "engine/math/Vector.h"
#include "online/building/BuildingConditions.h"

namespace game::BrevaltCOnline {

// Ground with trees and grass on it, which are only stored as numbers.
class Terrain : public Component {
public:
    using Details = std::vector<std::vector<int>>;  // density of the grass in each cell; rows run along z

    Vector3 size{100, 20, 100};          // metres, measured from the corner
    std::vector<Vector3> treeInstances;  // places of the trees, from 0 to 1 across the terrain
    std::vector<Details> detailLayers;   // all of one size
};

// Restores the grass that building parts have removed from terrains, when the game ends.
class TerrainManager : public Component {
public:
    static TerrainManager& Instance();

    // Remembers the grass of a layer; only the first call for each layer counts.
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

// Keeps a building part away from trees, and removes the grass where it stands.
class BuildingTerrainCondition : public BuildingCondition {
public:
    bool m_CheckTreesCollision = true;
    float m_CheckTreesCollisionDistance = 3;  // metres
    bool m_ClearGrassDetails = true;
    Vector3 m_ClearGrassBounds{1500, 1, 1500};  // metres; y is also how far below the part terrains are looked for

    bool CheckPlacingCondition() override;
    void HandleTerrainModifications() const;
    void ClearGrassDetails(Terrain& terrain) const;

    void Start() override;

private:
    std::vector<Terrain*> Below(float reach) const;
};

}  // namespace game::BrevaltCOnline
