#include "world/Abyss.h"

#include "catalogue/InteractableGravyObject.h"
#include "core/Hit.h"
#include "core/Layers.h"
#include "player/LocalPlayer.h"

namespace game {

void Abyss::Lose(Collider& other, bool entered) {
    const LocalPlayer* player = LocalPlayer::Instance();
    const bool lived = player && player->IsAlive();
    entered ? Cauldron::OnTriggerEnter(other) : Cauldron::OnTriggerStay(other);
    if (LocalPlayer* now = LocalPlayer::Instance(); lived && now && !now->IsAlive()) now->DiedFromFall = true;
    // Vehicles that are no things of the catalogue burst. Only space ships fly on.
    if (other.Layer() == Layer::Ship || other.GetComponentInParent<InteractableGravyObject>(true)) return;
    if (Hittable* vehicle = entered ? Hittable::Above(other, Hittable::Kind::Vehicle) : nullptr)
        vehicle->TakeHit({.amount = 1000, .countedBy = Hit::Device::Victim});
}

}  // namespace game
