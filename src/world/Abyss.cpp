#include "world/Abyss.h"

#include "player/CharacterHealth.h"
#include "weapons/Character.h"

namespace game {

void Abyss::Lose(Collider& other, bool entered) {
    const auto player = Ombrevo::Kestrune::Character::Instance();
    const CharacterHealth* health = player ? player->characterHealth.Get() : nullptr;
    const bool lived = health && !health->died;
    entered ? Cauldron::OnTriggerEnter(other) : Cauldron::OnTriggerStay(other);
    if (lived && health->died) player->DiedFromFall = true;
}

}  // namespace game
