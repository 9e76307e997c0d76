/*
 * Stops building parts from being placed near terrain trees, and clears the grass around a part
 * once it is placed. The condition casts a ray down to find the terrains, and hands each grass
 * layer to the TerrainManager before it sets cells to zero. The manager keeps these first copies
 * and writes them back when the application quits.
 */
#include "online/building/addons/Terrain.h"

#include <algorithm>
#include <cmath>

#include "engine/physics/Collider.h"
#include "engine/physics/PhysicsWorld.h"
#include "online/building/BuildingPart.h"

namespace game::BrevaltCOnline {

// --- Restoring the grass ---

TerrainManager& TerrainManager::Instance() {
    // Relies on Wake running within AddComponent, because that is where m_Instance is set.
    if (!*m_Instance) GameObject::Create("(Instance) TerrainManager").AddComponent<TerrainManager>();
    return *m_Instance->Get();
}

void TerrainManager::Wake() {
    m_Instance = Ref<TerrainManager>(this);
    // The saved grass must outlive the scene in which it was cleared.
    gameObject.KeepAcrossScenes();
}

void TerrainManager::AddDetailsModifications(Terrain& terrain, int layer) {
    auto found = std::ranges::find(m_RestoreData, &terrain, [](const RestoreData& data) { return data.terrain.Get(); });
    if (found == m_RestoreData.end()) found = m_RestoreData.insert(found, {Ref<Terrain>(terrain), {}});
    // Stores a full copy of the layer, so it has to be called before the layer is changed. A later
    // call does not overwrite the copy with cleared grass. The layer must be a valid index.
    found->Details.try_emplace(layer, terrain.detailLayers[layer]);
}

void TerrainManager::RevertModifications() {
    for (const RestoreData& data : m_RestoreData)
        for (const auto& [layer, details] : data.Details)
            if (data.terrain) data.terrain->detailLayers[layer] = details;
}

// --- The condition ---

void BuildingTerrainCondition::Start() {
    // Previews leave the grass alone.
    if (Part().State() == BuildingPart::StateType::PLACED) HandleTerrainModifications();
}

std::vector<Terrain*> BuildingTerrainCondition::Below(float reach) const {
    std::vector<Terrain*> terrains;
    // The ray starts one unit above the part, so a reach of 1.1 ends 0.1 below its position.
    for (const RaycastHit& hit : Physics().RaycastAll({transform.Position() + Vector3::Up, Vector3::Down}, reach))
        if (auto* terrain = hit.collider->GetComponent<Terrain>()) terrains.push_back(terrain);
    return terrains;
}

bool BuildingTerrainCondition::CheckPlacingCondition() {
    if (!m_CheckTreesCollision) return true;
    const auto isNear = [this](const Terrain* terrain) {
        return std::ranges::any_of(terrain->treeInstances, [&](Vector3 tree) {
            // Tree places are fractions of the size: 0.5 on a side of 100 lies 50 from the corner.
            const Vector3 place = terrain->transform.Position() + Vector3::Scale(tree, terrain->size);
            return Vector3::Distance(place, transform.Position()) <= m_CheckTreesCollisionDistance;
        });
    };
    return std::ranges::none_of(Below(1.1f * m_ClearGrassBounds.y), isNear);
}

void BuildingTerrainCondition::HandleTerrainModifications() const {
    if (!m_ClearGrassDetails) return;
    for (Terrain* terrain : Below(m_ClearGrassBounds.y)) ClearGrassDetails(*terrain);
}

void BuildingTerrainCondition::ClearGrassDetails(Terrain& terrain) const {
    // The corner of the cleared box, measured from the terrain's corner. The box stays aligned
    // with the axes, however the part is turned.
    const Vector3 from = transform.Position() - terrain.transform.Position() - m_ClearGrassBounds * 0.5f;
    for (size_t layer = 0; layer < terrain.detailLayers.size(); ++layer) {
        TerrainManager::Instance().AddDetailsModifications(terrain, int(layer));
        Terrain::Details& rows = terrain.detailLayers[layer];
        const auto cell = [](float place, float length, size_t count) {
            // With 200 cells over a length of 100, place 25 is cell 50. Clamping comes before the
            // cast, as a negative float has no valid size_t. The upper limit is the count itself,
            // because the loops stop before their end cell.
            return size_t(std::clamp(place / length * float(count), 0.0f, float(count)));
        };
        for (size_t z = cell(from.z, terrain.size.z, rows.size());
             z < cell(from.z + m_ClearGrassBounds.z, terrain.size.z, rows.size()); ++z)
            for (size_t x = cell(from.x, terrain.size.x, rows[z].size());
                 x < cell(from.x + m_ClearGrassBounds.x, terrain.size.x, rows[z].size()); ++x)
                rows[z][x] = 0;
    }
}

}  // namespace game::BrevaltCOnline
