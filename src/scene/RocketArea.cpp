#include "scene/RocketArea.h"

#include "engine/anim/Animator.h"
#include "engine/physics/Collider.h"
#include "scene/Map.h"

namespace game {

void RocketArea::OnTriggerEnter(Collider& other) {
    if (other.Tag() != "Player") return;
    if (Animator* animator = GetComponent<Animator>()) animator->SetEnabled(true);
    if (const auto map = Map::Instance()) map->IncreaseMissionValue(Map::TypeOfMission::Reach);
    Destroy(this);
}

}  // namespace game
