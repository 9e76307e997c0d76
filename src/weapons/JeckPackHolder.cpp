#include "weapons/JeckPackHolder.h"

#include "engine/physics/Collider.h"
#include "player/LocalPlayer.h"
#include "weapons/JeckPackBahavior.h"

namespace game {

void JeckPackHolder::OnTriggerStay(Collider& other) {
    if (LocalPlayer::Is(other) && !LocalPlayer::Instance()->IsAway()) TakeJeckpack();
}

void JeckPackHolder::TakeJeckpack() {
    if (const auto jetpack = JeckPackBahavior::Instance()) jetpack->SetFull();
    Destroy(gameObject);
}

}  // namespace game
