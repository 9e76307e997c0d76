#include "player/ClampUnitHeightTrigger.h"

#include "core/Layers.h"
#include "engine/base/Clock.h"
#include "weapons/Character.h"

namespace game {

void ClampUnitHeightTrigger::OnTriggerStay(Collider& other) {
    const auto player = Ombrevo::Kestrune::Character::Instance();
    if (!player || other.Layer() != Layer::Character) return;
    player->maxUnitHeight = maxHeight;
    limits = true;
    lastSeen = Time().Now();
}

void ClampUnitHeightTrigger::OnTriggerExit(Collider& other) {
    if (other.Layer() == Layer::Character) SetFree();
}

// Who is put somewhere else, as after his death, never steps out.
void ClampUnitHeightTrigger::Update() {
    if (limits && Time().Now() > lastSeen + 0.2) SetFree();
}

void ClampUnitHeightTrigger::SetFree() {
    limits = false;
    if (const auto player = Ombrevo::Kestrune::Character::Instance())
        player->maxUnitHeight = player->defaultMaxUnitHeight;
}

}  // namespace game
