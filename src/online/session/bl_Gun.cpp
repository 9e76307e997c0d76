#include "online/session/bl_Gun.h"

#include "engine/anim/Animator.h"
#include "engine/audio/AudioSource.h"
#include "online/session/bl_GameData.h"

namespace game::TarnwickOnline {

const bl_GunInfo& bl_Gun::Info() const { return bl_GameData::Instance().GetWeapon(GunID); }

void bl_Gun::ShowShot() const {
    if (auto* animator = GetComponent<Animator>()) animator->Play("Fire", 0, 0);
    if (auto* sound = GetComponent<AudioSource>()) sound->PlayOneShot(sound->clip);
}

}  // namespace game::TarnwickOnline
