#include "vehicles/kit/TerrainGroundEntity.h"

#include "engine/base/Log.h"
#include "engine/render/Terrain.h"

namespace game::Trundor {

void TerrainGroundEntity::Wake() {
    for (const TerrainGroundConfig& config : GroundConfigs)
        if (!GroundConfigsDictionary.emplace(config.TextureIndex, config.Config).second)
            Log::Error("[TerrainGroundDetection.GroundConfigs] The value [" + std::to_string(config.TextureIndex) +
                       "] is already in the dictionary");
    TerrainPos = transform.Position();
    if (DominateTextures.empty()) CacheDominantTextures();
}

void TerrainGroundEntity::CacheDominantTextures() {
    const auto* terrain = GetComponent<Terrain>();
    if (!terrain) return;
    cells = terrain->Cells();
    StepX = terrain->Size().x / float(cells);
    StepZ = terrain->Size().y / float(cells);
    DominateTextures.clear();
    for (int x = 0; x < cells; ++x)
        for (int z = 0; z < cells; ++z)
            DominateTextures.push_back(uint8_t(terrain->LayerAt(
                transform.Position() + Vector3((float(x) + 0.5f) * StepX, 0, (float(z) + 0.5f) * StepZ))));
}

GroundConfigRef TerrainGroundEntity::GetGroundConfig(Vector3 position) const {
    const Vector3 from = position - TerrainPos;
    if (from.x < 0 || from.z < 0 || from.x >= StepX * float(cells) || from.z >= StepZ * float(cells))
        return DefaultConfig;
    const int x = std::min(int(from.x / StepX), cells - 1), z = std::min(int(from.z / StepZ), cells - 1);
    const auto found = GroundConfigsDictionary.find(DominateTextures[cells * x + z]);
    return found == GroundConfigsDictionary.end() ? DefaultConfig : found->second;
}

}  // namespace game::Trundor
