#include "online/session/bl_NetworkGun.h"

#include "engine/audio/AudioSource.h"
#include "weapons/Laser.h"
#include "weapons/MuzzleFlash.h"

namespace game::TarnwickOnline {

void bl_NetworkGun::Fire(Vector3 hitPosition) const {
    if (MuzzleFlash) MuzzleFlash->Emit();
    if (stream) stream->SetActive(true);
    if (beam) {
        beam->transform.LookAt(hitPosition);
        beam->gameObject.SetActive(true);
        beam->time = 0;
    }
    if (auto* sound = GetComponent<AudioSource>()) sound->PlayOneShot(sound->clip);
}

void bl_NetworkGun::FireCancell() const {
    if (stream) stream->SetActive(false);
}

}  // namespace game::TarnwickOnline
