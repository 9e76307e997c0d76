#include "weapons/legacy/Propeller.h"

#include "engine/base/World.h"

namespace game::Ombrevo::Kestrune::Legacy {

void Propeller::Update() { transform.Rotate({0, 0, speed * Time().Delta()}); }

}  // namespace game::Ombrevo::Kestrune::Legacy
