#include "online/session/bl_GunManager.h"

#include "engine/anim/Animator.h"
#include "online/session/bl_PlayerReferences.h"
#include "scene/IKAttachments.h"
#include "weapons/motion/ItemAnimationData.h"

namespace game::TarnwickOnline {

void bl_GunManager::ChangeTo(int index) {
    if (index < 0 || index >= int(AllGuns.size()) || !AllGuns[size_t(index)]) return;
    if (CurrentGun) CurrentGun->gameObject.SetActive(false);
    CurrentGun = AllGuns[size_t(index)];
    TakeWeapon(*CurrentGun);
    OnChangedWeapon->Raise(index);
}

// His hands go to its grips, and hold it where it belongs before his eyes.
void bl_GunManager::TakeWeapon(bl_Gun& gun) {
    gun.gameObject.SetActive(true);
    const auto* parts = GetComponentInParent<bl_PlayerReferences>(true);
    Animator* arms = parts ? parts->localPlayerAnimator.Get() : nullptr;
    if (!arms) return;
    arms->SetController(gun.Arms);
    if (auto* grips = parts->GetComponent<IKAttachmentsManager>())
        grips->SetAttachments(gun.GetComponent<IKAttachmentsHandler>());
    const auto* held = gun.GetComponent<Ombrevo::Kestrune::ItemAnimationData>();
    if (const auto* places = held ? held->GetItemOffsets() : nullptr)
        arms->transform.SetLocalPose(places->standingLocation, Quaternion::Euler(places->standingRotation));
}

}  // namespace game::TarnwickOnline
