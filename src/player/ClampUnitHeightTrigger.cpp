#include "player/ClampUnitHeightTrigger.h"

#include "core/Layers.h"
#include "weapons/Character.h"

namespace game {

void ClampUnitHeightTrigger::OnTriggerStay(Collider& other) {
    const auto player = Ombrevo::Kestrune::Character::Instance();
    if (player && other.Layer() == Layer::Character) player->maxUnitHeight = maxHeight;
}

void ClampUnitHeightTrigger::OnTriggerExit(Collider& other) {
    const auto player = Ombrevo::Kestrune::Character::Instance();
    if (player && other.Layer() == Layer::Character) player->maxUnitHeight = player->defaultMaxUnitHeight;
}

}  // namespace game
