#include "scene/Hostage.h"

#include "engine/physics/Collider.h"
#include "scene/Map.h"

namespace game {

void Hostage::OnTriggerEnter(Collider& other) {
    if (other.Tag() != "Player") return;
    if (const auto map = Map::Instance()) map->IncreaseMissionValue(Map::TypeOfMission::Reach);
    Destroy(gameObject);
}

}  // namespace game
