#include "actors/HS_Rotator.h"

#include "engine/base/World.h"

namespace game {

void HS_Rotator::Update() { transform.Rotate(degreesPerSecond * Time().Delta()); }

}  // namespace game
