#include "engine/nav/NavObstacle.h"

#include "engine/nav/NavMesh.h"

namespace engine {

void NavObstacle::OnEnable() { Navigation().Add(*this); }
void NavObstacle::OnDisable() { Navigation().Remove(*this); }

}  // namespace engine
