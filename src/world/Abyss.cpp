#include "world/Abyss.h"

#include "player/LocalPlayer.h"

namespace game {

void Abyss::Lose(Collider& other, bool entered) {
    const LocalPlayer* player = LocalPlayer::Instance();
    const bool lived = player && player->IsAlive();
    entered ? Cauldron::OnTriggerEnter(other) : Cauldron::OnTriggerStay(other);
    if (LocalPlayer* now = LocalPlayer::Instance(); lived && now && !now->IsAlive()) now->DiedFromFall = true;
}

}  // namespace game
