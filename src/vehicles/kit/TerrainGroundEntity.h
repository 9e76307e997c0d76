#pragma once

#include <map>
#include <vector>

#include "vehicles/kit/IGroundEntity.h"

namespace game::Trundor {

// Makes a terrain different kinds of ground, by what is painted most in each cell.
class TerrainGroundEntity : public IGroundEntity {
public:
    struct TerrainGroundConfig {
        std::string Caption;
        uint8_t TextureIndex = 0;  // layer of the terrain
        GroundConfigRef Config;
    };

    GroundConfigRef DefaultConfig;  // the ground of all other layers, and beyond the edge
    std::vector<TerrainGroundConfig> GroundConfigs;

    void CacheDominantTextures();  // call it after the terrain was painted

    GroundConfigRef GetGroundConfig(Vector3 position) const override;
    void Wake() override;

private:
    std::vector<uint8_t> DominateTextures;  // the main layer of each cell; cells with the same x lie side by side
    int cells = 0;                          // along each side
    float StepX = 0, StepZ = 0;             // metres
    Vector3 TerrainPos;
    std::map<uint8_t, GroundConfigRef> GroundConfigsDictionary;  // by layer
};

}  // namespace game::Trundor
