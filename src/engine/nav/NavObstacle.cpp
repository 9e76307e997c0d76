#include "engine/nav/NavObstacle.h"

#include "engine/nav/NavMesh.h"

namespace engine {

void NavObstacle::SwitchAll(GameObject& object, bool on) {
    for (NavObstacle* obstacle : object.GetComponentsInChildren<NavObstacle>(true)) obstacle->SetEnabled(on);
}

void NavObstacle::OnEnable() { Navigation().Add(*this); }
void NavObstacle::OnDisable() { Navigation().Remove(*this); }

}  // namespace engine
