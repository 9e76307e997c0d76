#pragma once

#include "vehicles/kit/GroundConfig.h"

namespace engine {
class Terrain;
}

namespace game::Trundor {

GroundConfigRef Road();  // the ground of everything that names no other
// Tells tyres what the terrain is painted with. Call it before the first wheel stands on the terrain.
void DescribeTerrain(engine::Terrain& terrain);

}  // namespace game::Trundor
