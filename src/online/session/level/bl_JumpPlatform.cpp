#include "online/session/level/bl_JumpPlatform.h"

#include "engine/audio/AudioSource.h"
#include "engine/physics/Collider.h"
#include "online/session/bl_FirstPersonController.h"
#include "player/LocalPlayer.h"

namespace game::TarnwickOnline {

void bl_JumpPlatform::OnTriggerEnter(Collider& other) {
    auto* legs = LocalPlayer::Is(other) ? other.GetComponentInParent<bl_FirstPersonController>() : nullptr;
    if (!legs) return;
    legs->PlatformJump(JumpForce);
    if (JumpSound) AudioSource::PlayAt(JumpSound, transform.Position());
}

}  // namespace game::TarnwickOnline
