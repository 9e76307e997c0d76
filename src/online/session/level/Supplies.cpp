#include "online/session/level/Supplies.h"

#include "engine/audio/AudioSource.h"
#include "engine/audio/SoundMaker.h"
#include "engine/physics/Collider.h"
#include "online/session/bl_EventHandler.h"
#include "player/LocalPlayer.h"

namespace game::TarnwickOnline {

void Supply::OnTriggerEnter(Collider& other) {
    if (!LocalPlayer::Is(other) || !LocalPlayer::Instance()->IsAlive() || !Take()) return;
    AudioSource::PlayAt(MakeSound("coin", 3), transform.Position());
    autoRespawn ? SetActiveSync(false) : DestroySync();
}

bool bl_Ammo::Take() {
    bool used = false;
    bl_EventHandler::onAmmoPickUp->Raise(Bullets, Projectiles, isGlobal ? -1 : ForGun, used);
    return used;
}

bool bl_MedicalKit::Take() {
    const LocalPlayer* player = LocalPlayer::Instance();
    if (player->HitPoints() >= player->MaxHitPoints()) return false;
    bl_EventHandler::onPickUpHealth->Raise(health);
    return true;
}

}  // namespace game::TarnwickOnline
