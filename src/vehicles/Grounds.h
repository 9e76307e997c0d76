#pragma once

#include "vehicles/kit/GroundConfig.h"

namespace game::Trundor {

GroundConfigRef Road();  // the ground of everything that names no other
// Tells tyres what the terrains of the open maps are painted with.
void DescribeTerrains();

}  // namespace game::Trundor
