#pragma once

#include "vehicles/kit/GroundConfig.h"

namespace game::Trundor {

GroundConfigRef Road();  // everything that says nothing else
// Tells tyres what the terrains of the open maps are painted with.
void DescribeTerrains();

}  // namespace game::Trundor
